#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Texture.h"

namespace client {

/// Pictures that do not come with the game, such as those of news and promotions. Each is fetched once and then kept on
/// the device, as pixels, so that showing it again takes no decoding. Nothing stays in memory.
class ImageCache : public platform::Object {
public:
    using Image = std::shared_ptr<const platform::Texture>;

    /// From the net, or one of the game's own: "Art/Avatars/Owl". None when it cannot be had.
    platform::Task<Image> LoadImage(std::string url);

private:
    platform::Task<Image> LoadRemoteImage(std::string url);
};

/// Where we publish a picture that does not come with the game.
std::string GetPublishedImageUrl(std::string_view folder, std::string_view file);

} // namespace client
