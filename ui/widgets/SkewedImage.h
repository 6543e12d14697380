#pragma once

#include "platform/draw/Image.h"

namespace client {

class SkewedImage : public platform::Image {
public:
    static void Describe(platform::Description& d);

private:
    void Paint(platform::Painter& painter, const platform::Rect& place) override;

    float skewX = 0, skewY = 0;
};

} // namespace client
