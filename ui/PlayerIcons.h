#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Texture.h"
#include "platform/scene/Node.h"

namespace client {

/// The data that determines a player's picture.
struct PlayerPicture {
    std::int64_t PlayerId = 0;
    /// "profile_picture" for an uploaded picture, "Avatar:Fox" for one of the game's avatars, or a URL.
    std::string AvatarUrl;
    int CosmeticAvatarId = 0; // id of a content record; 0 for none
    bool IsBot = false;
    /// `CanUseUploadedProfilePicture`: whether the uploaded picture may be shown. `ProfilePictureTimestamp`: when it
    /// was uploaded. If this time changes, the picture is downloaded again.
    bool CanUseUploadedProfilePicture = false;
    std::int64_t ProfilePictureTimestamp = 0;

    /// Returns the name of one of the game's avatars: "Fox" for "Avatar:Fox". Empty for other pictures.
    std::string CannedAvatarIcon() const;
};

/// Loads pictures that are not packed with the game, such as uploaded photos. If no service is set in `Current`, the
/// picture for unknown players is shown instead.
class PictureService : public platform::Object {
public:
    struct LoadResult {
        std::shared_ptr<const platform::Texture> texture; // null if loading failed
        std::string imageKey;                             // pass this key to release the picture later
    };
    /// Returns the names of the game's own avatars. Players who have not chosen a picture are shown with one of these.
    virtual std::vector<std::string> AvailableProfileImages() const = 0;
    virtual platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) = 0;
    /// Loads a picture, or takes it from the cache if a picture with the same `imageKey` and `imageId` is stored there.
    /// An empty `imageKey` stands for the URL.
    virtual platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) = 0;
    /// Whether pictures from this URL may be shown.
    virtual bool MayShow(const std::string& url) const { return true; }

    static inline std::shared_ptr<PictureService> Current;
};

/// Returns the content record id of the cosmetic avatar that a bot uses; 0 if it uses none. The cosmetics set this
/// function.
inline std::function<int(std::int64_t)> BotAvatar = [](std::int64_t) { return 0; };

/// Creates a node for a picture that fills the parent, above its other children. Destroy this node before you show
/// another picture: a picture that is still loading is then not shown.
platform::Node& CreatePictureNode(platform::Node& parent);

// Shows pictures of players and teams. Each function adds a node that fills the parent and keeps the parent's other
// children. A task returns null if the parent was destroyed while the picture was loading.

/// Shows the picture that the player has chosen, if it may be shown. Otherwise shows one of the game's avatars, always
/// the same one for that player.
platform::Task<platform::Ref<platform::Node>>
LoadPlayerProfileIcon(PlayerPicture player, platform::Ref<platform::Node> parent, bool ignoreCosmeticAvatar = false);
/// Shows a picture from a URL. The frame appears immediately, the picture when it is loaded.
platform::Task<platform::Ref<platform::Node>> LoadCustomIcon(std::string url, platform::Ref<platform::Node> parent,
                                                             std::string cacheKey = {}, std::string cacheId = {});

/// Shows one of the game's own avatars. If there is no avatar with this name, shows the picture for unknown players.
platform::Node* LoadCannedAvatarIcon(const std::string& iconName, platform::Node& parent);
/// Shows a cosmetic avatar. Returns null if the content record has no avatar.
platform::Node* LoadCosmeticAvatarIcon(int cosmeticEtid, platform::Node& parent);
/// Shows a team's emblem.
platform::Node* LoadEmblem(const std::string& iconName, platform::Node& parent);
platform::Node* LoadAnonIcon(platform::Node& parent);

} // namespace client
