#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Description.h"

namespace client {

/// A picture that covers its whole place in its own shape, whatever the screen's: what is too much is cut off.
class CoverImage : public platform::TextureImage {
public:
    static void Describe(platform::Description& d) {
        TextureImage::Describe(d);
        d.Optional<&CoverImage::standsBelow>();
    }

private:
    void OnFirstFrame() override { Fit(); }
    void OnResized() override { Fit(); }
    void Fit();

    bool standsBelow = false; // its lower edge is always seen
};

} // namespace client
