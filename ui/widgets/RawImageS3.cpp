#include "ui/widgets/RawImageS3.h"

#include "app/net/ImageCache.h"
#include "app/util/GameFile.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/net/HttpClient.h"
#include "platform/scene/Description.h"

namespace client {

using platform::Task;

void RawImageS3::Describe(platform::Description& d) { d.Bind<&RawImageS3::fileName, &RawImageS3::s3Folder>(); }

Task<void> RawImageS3::SetImage() {
    if (textureSet) co_return;
    const auto folder = platform::Devices::Get().store.Folder() / "Remote";
    // The error is ignored: if the folder cannot be created, writing the file fails, which is logged.
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const auto file = PathInside(folder, fileName);
    if (!file) co_return logger.Error("{} is no name for a picture", fileName);
    if (!LoadFromDevice(*file)) co_await DownloadImage(*file);
}

bool RawImageS3::LoadFromDevice(const std::filesystem::path& file) {
    if (!ExistsWithLength(file)) return false;
    logger.Debug("Loading image: {}", file.string());
    auto texture = platform::Texture::Load(file);
    if (!texture) {
        logger.Error("Failed to load image from device\nPATH: {}\nERROR: {}", file.string(), texture.error());
        std::error_code error;
        std::filesystem::remove(file, error); // removes the invalid file, which would otherwise fail on every start
        return false;
    }
    if (auto* image = node->Get<platform::TextureImage>()) image->texture = *std::move(texture);
    textureSet = true;
    return true;
}

Task<void> RawImageS3::DownloadImage(std::filesystem::path file) {
    const std::string url = GetPublishedImageUrl(s3Folder, fileName);
    logger.Debug("Downloading image: {}", url);
    const auto reply = co_await platform::HttpClient::Get().Send({.url = url});
    const bool wasDownloaded = reply.status >= 200 && reply.status < 300 && reply.error.empty();
    const FileResult written =
        wasDownloaded ? WriteAllText(file, reply.body)
                      : std::unexpected(reply.error.empty() ? fmt::format("status {}", reply.status) : reply.error);
    if (!written) co_return logger.Error("Failed to download image\nURL: {}\nERROR: {}", url, written.error());
    LoadFromDevice(file);
}

} // namespace client
