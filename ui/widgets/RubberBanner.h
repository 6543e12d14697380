#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// Stretches open like a rubber band when it appears, and fades out after a while.
class RubberBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override; // once the layout has given it its size

    platform::Ref<platform::OpacityGroup> ContainingGroup;   // the node's own picture when there is none
    float IntroSpeed = .4f, FadeDelay = 1, FadeSpeed = .25f; // seconds
    bool hasBegun = false;
};

} // namespace client
