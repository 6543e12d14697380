#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/scene/Signal.h"

namespace client {

/// The picture of a clue, if it came with the game.
platform::Sprite ClueIcon(const std::string& icon);

/// Pictures of clues that did not come with the game, such as those of the service's boards. Each language has its own.
/// What was fetched once is kept on the device; the latest stay in memory, and all that somebody shows.
class HintIcons : public platform::Object {
public:
    using Image = std::shared_ptr<const platform::Texture>;
    /// Belongs to whoever makes boards.
    static inline std::weak_ptr<HintIcons> Current;

    /// Null when it has to be loaded first.
    Image TryGetCachedIcon(const std::string& icon, const std::string& locale) const;
    /// Null when it cannot be had now. Whoever asks at the same time shares one request.
    platform::Task<Image> GetIconAsync(std::string icon, std::string locale);
    /// Fetches the pictures of a whole board. Ends when they are there, or when it would take too long to wait for
    /// them.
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

    std::vector<CachedIcon> cachedIcons; // what was wanted last comes first
    std::map<std::string, platform::Promise<Image>> iconLoadPromises;
};

/// Shows the picture of a clue, on the node of an image. One that is not there yet follows; until then a text stands in
/// its place.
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
