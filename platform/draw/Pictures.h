#pragma once

#include "platform/draw/Texture.h"

namespace platform {

/// Returns the picture of that name below the assets, without extension: an SVG, PNG or JPEG. Each file is read once.
std::expected<std::shared_ptr<const Texture>, std::string> FindPicture(const std::string& name);
/// Like FindPicture, but returns a plain grey box for a missing or broken picture, and logs the error. Used by layouts.
std::shared_ptr<const Texture> PictureOrPlaceholder(const std::string& name);

/// Frees pictures that are not in use. They are read again when needed.
void DropUnusedPictures();

} // namespace platform
