#pragma once

#include "platform/draw/Image.h"

namespace client {

/// An image with slanted edges. From bottom to top, the left edge moves to the right by twice `skewX`, and the right
/// edge moves to the left by `skewX`. The right edge is higher than the left one by twice `skewY`.
class SkewedImage : public platform::Image {
public:
    static void Describe(platform::Description& d);

private:
    void Paint(platform::Painter& painter, const platform::Rect& place) override;

    float skewX = 0, skewY = 0;
};

} // namespace client
