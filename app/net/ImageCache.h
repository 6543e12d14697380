#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Texture.h"

namespace client {

/// Loads pictures, and caches the downloaded ones on the disk.
class ImageCache : public platform::Object {
public:
    using Image = std::shared_ptr<const platform::Texture>;

    /// Loads a picture from a URL, or one that is packed with the game, such as "Art/Avatars/Owl". Returns null if the
    /// URL cannot be loaded. A missing packed picture is replaced by a grey box.
    platform::Task<Image> LoadImage(std::string url);

private:
    platform::Task<Image> LoadRemoteImage(std::string url);
};

/// Returns the URL of a published picture that is not packed with the game.
std::string GetPublishedImageUrl(std::string_view folder, std::string_view file);

} // namespace client
