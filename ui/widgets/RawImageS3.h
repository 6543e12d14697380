#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"

#include <filesystem>

namespace client {

/// Shows a picture that is not packed with the game. It is downloaded once and then kept on the device. Put it on the
/// node of a TextureImage.
class RawImageS3 : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the picture, which is downloaded if it is not on the device. Errors are logged and change nothing.
    platform::Task<void> SetImage();

private:
    platform::Task<void> DownloadImage(std::filesystem::path file);
    bool LoadFromDevice(const std::filesystem::path& file);

    std::string fileName, s3Folder;
    bool textureSet = false;
};

} // namespace client
