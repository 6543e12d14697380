#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/scene/Signal.h"

namespace client {

/// Returns a clue's picture; empty if the picture is not packed with the game.
platform::Sprite ClueIcon(const std::string& icon);

/// Downloads the pictures of clues that are not packed with the game, and caches them.
class HintIcons : public platform::Object {
public:
    using Image = std::shared_ptr<const platform::Texture>;
    /// The instance in use. Owned by LevelCreatorManager.
    static inline std::weak_ptr<HintIcons> Current;

    /// Returns a picture that is already in memory; null if it is not.
    Image TryGetCachedIcon(const std::string& icon, const std::string& locale) const;
    /// Downloads a picture, or reads it from the cache. Returns null on failure. Simultaneous calls for the same
    /// picture share one request.
    platform::Task<Image> GetIconAsync(std::string icon, std::string locale);
    /// Loads the pictures of a whole board. Completes when all are loaded, or after a timeout.
    platform::Task<void> LoadHintIcons(const google::protobuf::RepeatedPtrField<game::QuibbletHint>& hints,
                                       const std::string& locale);

private:
    struct CachedIcon {
        std::string key;
        Image image;
    };
    platform::Task<void> LoadIcons(std::vector<std::string> icons, std::string locale);
    void CacheIcon(const std::string& key, Image image);
    void MoveCachedIconToFront(const std::string& key);

    std::vector<CachedIcon> cachedIcons; // sorted by last use, the most recent first
    std::map<std::string, platform::Promise<Image>> iconLoadPromises;
};

/// Shows the picture of a clue. If the picture cannot be loaded, tries again until it can.
class QuibbletsHintIcon : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void SetIcon(const std::string& icon, const std::string& locale);
    bool HasPicture() const { return bool(node->Get<platform::Image>()->sprite); }
    platform::Signal<> loaded;

private:
    platform::Task<void> Load(std::string icon, std::string locale);

    bool isLoading = false;
};

} // namespace client
