#pragma once

#include "platform/draw/Texture.h"

namespace platform {

/// Returns the picture with this path below the assets folder. The path has no extension: the file may be an SVG, PNG
/// or JPEG. The picture stays in memory until DropUnusedPictures frees it.
std::expected<std::shared_ptr<const Texture>, std::string> FindPicture(const std::string& name);
/// Like FindPicture, but returns a grey box if the picture is missing or broken, and reports the error.
std::shared_ptr<const Texture> PictureOrPlaceholder(const std::string& name);

/// Frees pictures that are not in use. They are read again when needed.
void DropUnusedPictures();

} // namespace platform
