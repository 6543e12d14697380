#pragma once

#include "services/social/SocialManager.h"
#include "ui/PlayerIcons.h"

namespace client {

/// Loads the pictures that players have uploaded, and pictures from URLs. They are stored on the device. A damaged file
/// is downloaded again.
class ProfileImageCache final : public PictureService {
public:
    std::vector<std::string> AvailableProfileImages() const override;
    platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t playerId) override;
    platform::Task<LoadResult> LoadProfileImage(std::string url, std::string imageKey, std::string imageId) override;
    bool MayShow(const std::string& url) const override;

    /// Uploads the player's picture. `picture` is the content of an image file.
    platform::Task<bool> UploadCustomProfilePicture(std::string picture);
    /// Returns the content of the image file with a player's uploaded picture. Returns none if the picture is not
    /// stored on this device.
    static std::optional<std::string> ReadStored(std::int64_t playerId);
    static void DeleteStored(std::int64_t playerId);
    void RemoveImageFromCache(const std::string& imageKey) { images.erase(imageKey); }

private:
    using Image = std::shared_ptr<const platform::Texture>;

    platform::Task<void> FetchUrls();
    platform::Task<Image> Fetch(std::string url, std::string imageKey, std::string imageId);

    // Loaded pictures, by their key and id. Null if there is no valid picture, so that it is not requested again.
    std::map<std::string, Image> images;
    std::map<std::string, platform::Promise<Image>> runningDownloads; // downloads in progress, which all callers share
    std::map<std::int64_t, platform::Promise<std::string>> pictureUrls; // key: player id
    std::vector<std::int64_t> playersToFetch; // players whose picture URLs have not arrived yet
};

} // namespace client
