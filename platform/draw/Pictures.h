#pragma once

#include "platform/draw/Texture.h"

namespace platform {

/// Returns the picture of that name below the assets, without extension: an SVG, PNG or JPEG. Each file is read once.
std::expected<std::shared_ptr<const Texture>, std::string> FindPicture(const std::string& name);
/// For layouts: replaces a missing or broken picture with a plain grey box, and logs it once.
std::shared_ptr<const Texture> PictureOrPlaceholder(const std::string& name);

/// Frees pictures that are not in use. They are read again when needed.
void DropUnusedPictures();

} // namespace platform
