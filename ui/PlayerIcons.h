#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Texture.h"
#include "platform/scene/Node.h"

namespace client {

/// The data that determines a player's picture.
struct PlayerPicture {
    std::int64_t PlayerId = 0;
    /// "profile_picture" for an uploaded picture, "Avatar:Fox" for one of the game's, or a URL.
    std::string AvatarUrl;
    int CosmeticAvatarId = 0; // id of a content record; 0 for none
    bool IsBot = false;
    /// Whether the uploaded picture may be shown, and when it was uploaded.
    bool CanUseUploadedProfilePicture = false;
    std::int64_t ProfilePictureTimestamp = 0;

    /// "Fox" for "Avatar:Fox"; empty for other kinds.
    std::string CannedAvatarIcon() const;
};

/// Loads pictures that are not packed with the game. Without it, players have the game's avatars.
class PictureService : public platform::Object {
public:
    struct LoadResult {
        std::shared_ptr<const platform::Texture> texture; // null on failure
        std::string imageKey;                             // to release the picture later
    };
    /// Returns the names of the game's avatars for players who have not chosen a picture.
    virtual std::vector<std::string> AvailableProfileImages() const = 0;
    virtual platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) = 0;
    /// Loads a picture, or takes it from the cache if the key and the id are the same. Both may be empty.
    virtual platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) = 0;
    /// Whether pictures from this URL may be shown.
    virtual bool IsShown(const std::string& url) const { return true; }

    static inline std::shared_ptr<PictureService> Current;
};

/// Returns the content record of a bot's avatar, by the bot's player id; 0 for none.
inline std::function<int(std::int64_t)> BotAvatar = [](std::int64_t) { return 0; };

/// Creates a node for a picture that fills the parent, above its other children. Destroying the node cancels a picture
/// that is still loading, so that it does not appear for another player.
platform::Node& CreatePictureNode(platform::Node& parent);

// Pictures of players and teams. Each function adds a node that fills the parent and keeps the other children. It
// returns null if even the anonymous picture is missing.

/// Shows the picture that a player has chosen, if it may be shown; else one of the game's avatars, always the same.
platform::Task<platform::Ref<platform::Node>>
LoadPlayerProfileIcon(PlayerPicture player, platform::Ref<platform::Node> parent, bool ignoreCosmeticAvatar = false);
/// Shows a picture from a URL. The frame appears immediately, the picture when it is loaded.
platform::Task<platform::Ref<platform::Node>> LoadCustomIcon(std::string url, platform::Ref<platform::Node> parent,
                                                             std::string cacheKey = {}, std::string cacheId = {});

/// Shows one of the game's own avatars; the anonymous one for an unknown name.
platform::Node* LoadCannedAvatarIcon(const std::string& iconName, platform::Node& parent);
/// Shows a cosmetic avatar; null if the record has none.
platform::Node* LoadCosmeticAvatarIcon(int cosmeticEtid, platform::Node& parent);
/// Shows a team's emblem.
platform::Node* LoadEmblem(const std::string& iconName, platform::Node& parent);
platform::Node* LoadAnonIcon(platform::Node& parent);

} // namespace client
