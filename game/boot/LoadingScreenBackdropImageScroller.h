#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Description.h"

namespace client {

/// Scrolls a tiled background image. The speeds are fractions of the image size per frame.
class LoadingScreenBackdropImageScroller : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        using Self = LoadingScreenBackdropImageScroller;
        d.Bind<&Self::Image>();
        d.Optional<&Self::XSpeed, &Self::YSpeed>();
    }

private:
    void OnFrame() override { Image->partPosition = Image->partPosition + platform::Vec2{XSpeed, YSpeed}; }

    platform::Ref<platform::TextureImage> Image;
    float XSpeed = 0, YSpeed = 0;
};

} // namespace client
