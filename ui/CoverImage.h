#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Description.h"

namespace client {

/// A picture that fills its node and keeps its aspect ratio. What does not fit is cropped.
class CoverImage : public platform::TextureImage {
public:
    static void Describe(platform::Description& d) {
        TextureImage::Describe(d);
        d.Optional<&CoverImage::alignsToBottom>();
    }

private:
    void OnFirstFrame() override { Fit(); }
    void OnResized() override { Fit(); }
    void Fit();

    bool alignsToBottom = false; // if the picture is too tall, crops it only at the top
};

} // namespace client
