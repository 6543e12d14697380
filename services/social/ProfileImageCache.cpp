#include "services/social/ProfileImageCache.h"

#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "protocol/Limits.h"
#include "services/storage/StorageManager.h"

namespace client {

using platform::Task;
using platform::Texture;

namespace {

std::string ImageKeyOf(std::int64_t playerId) { return fmt::format("profile_image_{}", playerId); }

/// Returns a name for the folder of this key: the key itself or, if it is long or contains unusual characters, its
/// hash.
std::string SafeKey(const std::string& key) {
    const bool isPlain = !key.empty() && key.size() <= 64 &&
                         std::ranges::all_of(key, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    return isPlain ? key : CreateMD5(key);
}

/// Decodes a picture in the background. Fails if a side is longer than 512 pixels, since even a small file could
/// otherwise take a hundred megabytes of memory.
auto DecodePicture(std::string bytes) {
    constexpr int maxSide = 512;
    return platform::InBackground([bytes = std::move(bytes)] { return platform::Bitmap::Decode(bytes, maxSide); });
}

struct StoredPicture {
    explicit StoredPicture(const std::string& key)
        : folder(platform::Devices::Get().store.Folder() / "Images" / key), picture(folder / (key + "_18.bytes")),
          id(folder / (key + "_18.txt")) {}

    bool Has(const std::string& imageId) const {
        return ExistsWithLength(picture) && (imageId.empty() || ReadAllText(id).value_or("") == imageId);
    }
    void Write(const std::string& bytes, const std::string& imageId) const {
        std::error_code ignored;
        std::filesystem::create_directories(folder, ignored);
        const auto written = WriteAllText(picture, bytes);
        if (written && !imageId.empty()) (void)WriteAllText(id, imageId);
        DeleteOldest();
    }
    /// Deletes the oldest picture if there are too many, since it can be downloaded again. Keeps the player's own
    /// picture, of which there may be no other copy.
    void DeleteOldest() const {
        constexpr std::size_t maxImages = 500;
        const std::string ownKey = ServiceLocator::Social ? ImageKeyOf(ServiceLocator::Social->Me().PlayerId) : "";
        std::set<std::pair<std::filesystem::file_time_type, std::filesystem::path>> picturesByAge;
        std::error_code ignored;
        for (const auto& entry : std::filesystem::directory_iterator(folder.parent_path(), ignored))
            if (entry.path().filename() != ownKey) picturesByAge.emplace(entry.last_write_time(ignored), entry.path());
        if (picturesByAge.size() > maxImages) std::filesystem::remove_all(picturesByAge.begin()->second, ignored);
    }

    std::filesystem::path folder, picture, id;
};

} // namespace

std::vector<std::string> ProfileImageCache::AvailableProfileImages() const {
    std::vector<std::string> names;
    if (ServiceLocator::Social)
        for (const std::string& name : ServiceLocator::Social->AvailableProfileImages())
            names.push_back(PlayerPicture{.AvatarUrl = name}.CannedAvatarIcon());
    return names;
}

Task<std::string> ProfileImageCache::GetCustomProfilePictureUrl(std::int64_t playerId) {
    const auto [entry, isNew] = pictureUrls.try_emplace(playerId);
    const platform::Promise<std::string> url = entry->second;
    if (isNew) playersToFetch.push_back(playerId);
    if (isNew && playersToFetch.size() == 1) WrapErrors(FetchUrls());
    co_return co_await url;
}

Task<void> ProfileImageCache::FetchUrls() {
    // Waits for a frame, so that the URLs for all pictures of a list are requested together.
    co_await platform::NextFrame();
    while (!playersToFetch.empty()) {
        const auto end = playersToFetch.begin() +
                         std::ptrdiff_t(std::min(playersToFetch.size(), game::Limits::MaxSignedUrlsPerRequest));
        const std::vector<std::int64_t> players(playersToFetch.begin(), end);
        std::vector<DesiredUrl> requests;
        for (const std::int64_t player : players)
            requests.push_back({.BlobName = "ProfilePicture", .BlobId = "profile_picture", .PlayerId = player});
        const auto storage = ServiceLocator::StorageManager;
        const GetSignedUrlResult answer =
            storage ? co_await storage->GetSignedUrls(std::move(requests)) : GetSignedUrlResult();
        playersToFetch.erase(playersToFetch.begin(), playersToFetch.begin() + std::ptrdiff_t(players.size()));
        for (std::size_t i = 0; i < players.size(); ++i) {
            platform::Promise<std::string> url = pictureUrls[players[i]];
            // Removes a failed request, so that the next call tries again.
            if (!answer.Successful) pictureUrls.erase(players[i]);
            url.Resolve(answer.Successful ? answer.StorageUrls[i].FullUrl : "");
        }
    }
}

/// Whether the URL is on one of the game's own hosts. Players can set any URL as their picture, but pictures on other
/// hosts are not loaded.
bool ProfileImageCache::MayShow(const std::string& url) const {
    const Environment& environment = *Environment::Current;
    const std::string host = platform::HostOf(url), published = environment.Setting("StaticContentUrl");
    return host == ApiHost() || host == platform::HostOf(published) ||
           (environment.Configuration && host == environment.Configuration->cdn_url());
}

Task<ProfileImageCache::Image> ProfileImageCache::Fetch(std::string url, std::string imageKey, std::string imageId) {
    const StoredPicture stored(imageKey);
    if (stored.Has(imageId))
        if (auto bitmap = co_await DecodePicture(ReadAllText(stored.picture).value_or("")))
            co_return std::make_shared<Texture>(std::move(*bitmap));
    if (!IsSafeAddress(url)) co_return nullptr;
    const HttpResponse response = co_await ServiceLocator::Requests->Get(url, {.retry = true});
    // Stores that there is no valid picture. Otherwise it would be downloaded again each time the player is shown.
    const auto cacheMissingPicture = [&] { images[imageKey + " " + imageId] = nullptr; };
    if (response.StatusCode == 403 || response.StatusCode == 404) cacheMissingPicture();
    if (!response.Success) co_return nullptr;
    auto bitmap = co_await DecodePicture(response.Bytes);
    if (!bitmap) {
        logger.Error("Failed to download icon: {}", bitmap.error());
        cacheMissingPicture();
        co_return nullptr;
    }
    stored.Write(response.Bytes, imageId);
    co_return std::make_shared<Texture>(std::move(*bitmap));
}

Task<PictureService::LoadResult> ProfileImageCache::LoadProfileImage(std::string url, std::string imageKey,
                                                                     std::string imageId) {
    if (imageKey.empty() && !MayShow(url)) co_return LoadResult{};
    const std::string key = SafeKey(imageKey.empty() ? url : imageKey), version = key + " " + imageId;
    if (const auto cached = images.find(version); cached != images.end()) co_return LoadResult{cached->second, version};
    if (const auto running = runningDownloads.find(version); running != runningDownloads.end()) {
        const platform::Promise<Image> runningDownload = running->second;
        co_return LoadResult{co_await runningDownload, version};
    }
    platform::Promise<Image> promise;
    runningDownloads.emplace(version, promise);
    const Image image = co_await Fetch(url, key, imageId);
    runningDownloads.erase(version);
    if (image) images[version] = image;
    promise.Resolve(image);
    co_return LoadResult{image, version};
}

std::optional<std::string> ProfileImageCache::ReadStored(std::int64_t playerId) {
    const StoredPicture stored(ImageKeyOf(playerId));
    auto bytes = stored.Has("") ? ReadAllText(stored.picture) : std::unexpected(std::string());
    return bytes ? std::optional(std::move(*bytes)) : std::nullopt;
}

void ProfileImageCache::DeleteStored(std::int64_t playerId) {
    std::error_code ignored;
    std::filesystem::remove_all(StoredPicture(ImageKeyOf(playerId)).folder, ignored);
}

Task<bool> ProfileImageCache::UploadCustomProfilePicture(std::string picture) {
    if (!ServiceLocator::StorageManager || !ServiceLocator::Social) co_return false;
    auto url = co_await ServiceLocator::StorageManager->GetSignedUrl(
        {.Action = SignedUrlAction::Post, .BlobName = "ProfilePicture", .BlobId = "profile_picture"});
    if (!url) co_return false;
    const HttpResponse uploadResponse = co_await ServiceLocator::Requests->Execute(std::move(*url), picture);
    if (!uploadResponse.Success) co_return false;
    const auto now = std::chrono::duration_cast<std::chrono::seconds>(GameTime::Now() - platform::UnixEpoch).count();
    if (co_await ServiceLocator::Social->UpdateProfilePicture(now) != ServiceError::OK) co_return false;
    const PlayerProfile& me = ServiceLocator::Social->Me();
    StoredPicture(ImageKeyOf(me.PlayerId)).Write(picture, std::to_string(me.ProfilePictureTimestamp));
    co_return true;
}

} // namespace client
