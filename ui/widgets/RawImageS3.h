#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"

#include <filesystem>

namespace client {

/// Shows a picture that does not come with the game: fetched once, and kept on the device from then on.
/// On the node of a TextureImage.
class RawImageS3 : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the picture, from the device if it is there. What fails is logged, and leaves everything as it was.
    platform::Task<void> SetImage();

private:
    platform::Task<void> DownloadImage(std::filesystem::path file);
    bool LoadFromDevice(const std::filesystem::path& file);

    std::string fileName, s3Folder;
    bool textureSet = false;
};

} // namespace client
