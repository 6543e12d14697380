#pragma once

#include "platform/scene/Canvas.h"

namespace client {

/// A banner that stretches to its full width when it appears, and fades out after a while.
class RubberBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override; // runs late in the frame, after the layout has set the size

    platform::Ref<platform::OpacityGroup> ContainingGroup; // the group to fade; if empty, the node's own image is faded
    float IntroSpeed = .4f, FadeDelay = 1, FadeSpeed = .25f; // all three are times in seconds
    bool hasBegun = false;
};

} // namespace client
