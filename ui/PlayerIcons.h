#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Texture.h"
#include "platform/scene/Node.h"

namespace client {

/// What a player's picture is chosen from.
struct PlayerPicture {
    std::int64_t PlayerId = 0;
    /// "profile_picture" for one that he uploaded, "Avatar:Fox" for one of the game's, or an address.
    std::string AvatarUrl;
    int CosmeticAvatarId = 0; // a content record
    bool IsBot = false;
    /// Whether we may show what he uploaded, and when that was.
    bool CanUseUploadedProfilePicture = false;
    std::int64_t ProfilePictureTimestamp = 0;

    /// "Fox" of "Avatar:Fox"; empty for every other kind.
    std::string CannedAvatarIcon() const;
};

/// Where the pictures come from that are not the game's own. Without it players have the game's avatars.
class PictureService : public platform::Object {
public:
    struct LoadResult {
        std::shared_ptr<const platform::Texture> texture; // none when it cannot be had
        std::string imageKey;                             // for letting go of it later
    };
    /// Names of the game's avatars that players have who chose nothing.
    virtual std::vector<std::string> AvailableProfileImages() const = 0;
    virtual platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) = 0;
    /// A picture that is kept under this key is loaded anew when its id has changed. Both may be empty.
    virtual platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) = 0;
    /// Not from every address: then the player has one of the game's.
    virtual bool IsShown(const std::string& url) const { return true; }

    static inline std::shared_ptr<PictureService> Current;
};

/// The avatar that a computer player wears, by his id; a content record, 0 for none.
inline std::function<int(std::int64_t)> BotAvatar = [](std::int64_t) { return 0; };

/// A place that fills the parent, above what is there. Once it is destroyed, a picture that was still on its way to it
/// never shows: so somebody's place goes with him.
platform::Node& MakePicturePlace(platform::Node& parent);

// The pictures that stand for players and teams. Each fills the parent and leaves the children that are there already;
// null when there is no such picture, not even the anonymous one.

/// The picture that a player has chosen, as far as we may show it; else one of the game's avatars, always the same.
platform::Task<platform::Ref<platform::Node>>
LoadPlayerProfileIcon(PlayerPicture player, platform::Ref<platform::Node> parent, bool ignoreCosmeticAvatar = false);
/// From an address. The frame is there at once, the picture follows.
platform::Task<platform::Ref<platform::Node>> LoadCustomIcon(std::string url, platform::Ref<platform::Node> parent,
                                                             std::string cacheKey = {}, std::string cacheId = {});

/// One of the game's own avatars, by name; the anonymous one for an unknown name.
platform::Node* LoadCannedAvatarIcon(const std::string& iconName, platform::Node& parent);
/// Of a cosmetic avatar; null when the record has none.
platform::Node* LoadCosmeticAvatarIcon(int cosmeticEtid, platform::Node& parent);
/// Of a team.
platform::Node* LoadEmblem(const std::string& iconName, platform::Node& parent);
platform::Node* LoadAnonIcon(platform::Node& parent);

} // namespace client
