#pragma once

#include "platform/draw/Texture.h"

namespace client {

enum class ImageFilterMode { Nearest = 0, Bilinear = 1, Average = 2 };

/// Fills a bitmap texture with a colour. Does not support vector graphics.
void FillTextureWithColor(platform::Texture& texture, const platform::Colour& colour);
std::shared_ptr<platform::Texture> ResizeTexture(const platform::Texture& source, ImageFilterMode filterMode,
                                                 float scale);
/// Cuts out the largest circle in the middle, for avatars.
std::shared_ptr<platform::Texture> CutToCircle(const platform::Texture& source);

} // namespace client
