#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// Stretches open when it appears, and fades out after a while.
class RubberBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override; // after the layout has set its size

    platform::Ref<platform::OpacityGroup> ContainingGroup;   // empty for the node's own image
    float IntroSpeed = .4f, FadeDelay = 1, FadeSpeed = .25f; // seconds
    bool hasBegun = false;
};

} // namespace client
