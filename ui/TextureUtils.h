#pragma once

#include "platform/draw/Texture.h"

namespace client {

enum class ImageFilterMode { Nearest = 0, Bilinear = 1, Average = 2 };

/// Only for textures made of pixels, not for drawings.
void FillTextureWithColor(platform::Texture& texture, const platform::Colour& colour);
std::shared_ptr<platform::Texture> ResizeTexture(const platform::Texture& source, ImageFilterMode filterMode,
                                                 float scale);
/// The largest circle in its middle: what avatars look like.
std::shared_ptr<platform::Texture> CutToCircle(const platform::Texture& source);

} // namespace client
