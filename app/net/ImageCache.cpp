#include "app/net/ImageCache.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::Bitmap;
using platform::Task;

namespace {

constexpr int cacheVersion = 18, pixelFormat = 1; // a new version invalidates all cached files
constexpr int maxSide = 8192;

/// The cached files of a picture: its pixels, and a .meta file with width, height and format.
struct CachedFiles {
    std::filesystem::path pixels, meta;

    explicit CachedFiles(const std::string& url) {
        pixels = platform::Devices::Get().store.Folder() / fmt::format("{}_{}.bytes", CreateMD5(url), cacheVersion);
        meta = pixels;
        meta += ".meta";
    }

    /// Reads the picture from the files. Returns null if it is missing or does not match its .meta file.
    std::shared_ptr<Bitmap> Read() const {
        const std::string description = ReadAllText(meta).value_or("");
        int width = 0, height = 0, format = 0, end = 0;
        if (std::sscanf(description.c_str(), "%5d,%5d,%5d%n", &width, &height, &format, &end) != 3) return nullptr;
        const bool isValid = end == int(description.size()) && format == pixelFormat && width > 0 && height > 0 &&
                             width <= maxSide && height <= maxSide;
        if (!isValid || FileLength(pixels) != std::uintmax_t(width) * height * sizeof(std::uint32_t)) return nullptr;
        const auto bytes = ReadAllText(pixels);
        auto bitmap = std::make_shared<Bitmap>(width, height);
        const auto target = std::as_writable_bytes(bitmap->Edit());
        if (!bytes || bytes->size() != target.size()) return nullptr;
        std::memcpy(target.data(), bytes->data(), target.size());
        return bitmap;
    }

    void Write(const Bitmap& bitmap) const {
        const auto bytes = std::as_bytes(bitmap.Pixels());
        auto written = WriteAllText(pixels, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        if (written)
            written = WriteAllText(meta, fmt::format("{},{},{}", bitmap.Width(), bitmap.Height(), pixelFormat));
        if (!written) logger.Error("Failed to cache an image: {}", written.error());
    }
};

} // namespace

std::string GetPublishedImageUrl(std::string_view folder, std::string_view file) {
    return fmt::format("{}/quibblets/Assets/{}/all/{}/{}",
                       Environment::Current ? Environment::Current->Setting("StaticContentUrl") : "",
                       GameConstants::EnvName, folder, file);
}

Task<ImageCache::Image> ImageCache::LoadImage(std::string url) {
    if (!url.contains("://")) {
        const auto packed = platform::Sprite::Parse(url);
        co_return packed ? packed->texture : nullptr;
    }
    const CachedFiles cachedFiles(url);
    if (auto bitmap = co_await platform::InBackground([cachedFiles] { return cachedFiles.Read(); }))
        co_return std::make_shared<platform::Texture>(std::move(bitmap));
    Image image = co_await LoadRemoteImage(std::move(url));
    if (image)
        WrapErrors(platform::InBackground([cachedFiles, bitmap = image->Pixels()] { cachedFiles.Write(*bitmap); }));
    co_return image;
}

Task<ImageCache::Image> ImageCache::LoadRemoteImage(std::string url) {
    const std::string name = url.substr(0, url.find('?')); // for the log: the query may contain a signature
    if (!IsSafeAddress(url)) {
        logger.Error("Error retrieving url {} - not an allowed image URL", name);
        co_return nullptr;
    }
    HttpResponse response = co_await ServiceLocator::Requests->Get(url, {});
    std::expected<std::shared_ptr<Bitmap>, std::string> bitmap =
        std::unexpected(response.Error.empty() ? fmt::format("status {}", response.StatusCode) : response.Error);
    if (response.Success)
        bitmap = co_await platform::InBackground([bytes = std::move(response.Bytes)] { return Bitmap::Decode(bytes); });
    if (!bitmap) {
        logger.Error("Error retrieving url {} - {}", name, bitmap.error());
        co_return nullptr;
    }
    co_return std::make_shared<platform::Texture>(std::move(*bitmap));
}

} // namespace client
