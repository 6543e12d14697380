#pragma once

#include "platform/draw/Texture.h"

namespace platform {

/// The picture of that name below the assets, without its ending: an SVG, PNG or JPEG. Each is read once.
std::expected<std::shared_ptr<const Texture>, std::string> FindPicture(const std::string& name);
/// For layouts: what is missing or broken is logged once and shown as a plain grey box.
std::shared_ptr<const Texture> PictureOrBox(const std::string& name);

/// Pictures that nothing shows are read anew when they are next asked for.
void DropUnusedPictures();

} // namespace platform
