#pragma once

#include "services/social/SocialManager.h"
#include "ui/PlayerIcons.h"

namespace client {

/// Pictures that players have uploaded, and others that lie somewhere in the net. What was loaded once is kept on the
/// device; a picture that cannot be read there any more is fetched anew.
class ProfileImageCache final : public PictureService {
public:
    std::vector<std::string> AvailableProfileImages() const override;
    platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) override;
    platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) override;
    bool IsShown(const std::string& url) const override;

    /// Makes these bytes, a picture file, the player's own. Everybody who sees him next sees it.
    platform::Task<bool> UploadCustomProfilePicture(std::string picture);
    /// What a player has uploaded, as far as it was seen on this device.
    static std::optional<std::string> ReadKept(std::int64_t playerId);
    static void Forget(std::int64_t playerId);
    void RemoveImageFromCache(const std::string& imageKey) { images.erase(imageKey); }

private:
    using Image = std::shared_ptr<const platform::Texture>;

    platform::Task<void> FetchUrls();
    platform::Task<Image> Fetch(std::string url, std::string imageKey, std::string imageId);

    std::map<std::string, Image> images;                                // by key
    std::map<std::string, platform::Promise<Image>> underWay;           // whoever asks meanwhile gets the same
    std::map<std::int64_t, platform::Promise<std::string>> pictureUrls; // by player
    std::vector<std::int64_t> wantedUrls;                               // of players who are asked for in this frame
};

} // namespace client
