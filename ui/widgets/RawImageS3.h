#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"

#include <filesystem>

namespace client {

/// Shows a downloaded picture in the TextureImage of the same node.
class RawImageS3 : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Loads the picture from the device, or downloads it, and shows it. If that fails, logs an error and changes
    /// nothing.
    platform::Task<void> SetImage();

private:
    platform::Task<void> DownloadImage(std::filesystem::path file);
    bool LoadFromDevice(const std::filesystem::path& file);

    std::string fileName, s3Folder;
    bool textureSet = false;
};

} // namespace client
