#pragma once

#include "platform/draw/Image.h"

namespace client {

/// An image with slanted sides. The left side is slanted by twice skewX, and the right side by skewX in the other
/// direction. The right end is higher than the left one by twice skewY.
class SkewedImage : public platform::Image {
public:
    static void Describe(platform::Description& d);

private:
    void Paint(platform::Painter& painter, const platform::Rect& place) override;

    float skewX = 0, skewY = 0;
};

} // namespace client
