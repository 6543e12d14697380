#include "ui/widgets/SkewedImage.h"

#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace client {

void SkewedImage::Describe(platform::Description& d) {
    Image::Describe(d);
    d.Optional<&SkewedImage::skewX, &SkewedImage::skewY>();
}

void SkewedImage::Paint(platform::Painter& painter, const platform::Rect& place) {
    const auto bitmap = sprite ? sprite.texture->At(painter.PixelsPerUnit(), grey) : nullptr;
    painter.AddQuad(bitmap,
                    {{{{place.x - skewX, place.y - skewY}, {0, 1}},
                      {{place.x + skewX, place.Top() - skewY}, {0, 0}},
                      {{place.Right() - 2 * skewX, place.Top() + skewY}, {1, 0}},
                      {{place.Right() - skewX, place.y + skewY}, {1, 1}}}},
                    GetColour());
}

} // namespace client
