#pragma once

#include "platform/draw/Image.h"

namespace client {

/// A picture that covers its whole place in its own shape, whatever the screen's: what is too much is cut off.
class CoverImage : public platform::TextureImage {
public:
    static void Describe(platform::Description& d) { TextureImage::Describe(d); }

private:
    void OnFirstFrame() override { Fit(); }
    void OnResized() override { Fit(); }
    void Fit();
};

} // namespace client
