#include "ui/CoverImage.h"

namespace client {

void CoverImage::Fit() {
    const platform::Vec2 place = node->Size();
    if (!texture || place.x <= 0 || place.y <= 0) return;
    const platform::Vec2 size = texture->Size();
    const float scale = std::max(place.x / size.x, place.y / size.y);
    partSize = {place.x / (size.x * scale), place.y / (size.y * scale)};
    partPosition = (platform::Vec2{1, 1} - partSize) / 2;
    if (standsBelow) partPosition.y = 0;
}

} // namespace client
