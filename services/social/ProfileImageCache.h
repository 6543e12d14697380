#pragma once

#include "services/social/SocialManager.h"
#include "ui/PlayerIcons.h"

namespace client {

/// Loads pictures that players have uploaded, and others by URL. They are stored on the device; a damaged one is
/// downloaded again.
class ProfileImageCache final : public PictureService {
public:
    std::vector<std::string> AvailableProfileImages() const override;
    platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) override;
    platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) override;
    bool IsShown(const std::string& url) const override;

    /// Uploads an image file as the player's picture.
    platform::Task<bool> UploadCustomProfilePicture(std::string picture);
    /// Returns the bytes of a player's uploaded picture, if this device has stored it.
    static std::optional<std::string> ReadStored(std::int64_t playerId);
    static void DeleteStored(std::int64_t playerId);
    void RemoveImageFromCache(const std::string& imageKey) { images.erase(imageKey); }

private:
    using Image = std::shared_ptr<const platform::Texture>;

    platform::Task<void> FetchUrls();
    platform::Task<Image> Fetch(std::string url, std::string imageKey, std::string imageId);

    std::map<std::string, Image> images;                                // by key and picture id
    std::map<std::string, platform::Promise<Image>> runningDownloads;   // running downloads, for all callers
    std::map<std::int64_t, platform::Promise<std::string>> pictureUrls; // by player
    std::vector<std::int64_t> playersToFetch;                           // players whose URLs are requested next
};

} // namespace client
