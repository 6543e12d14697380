#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Description.h"

namespace client {

/// Draws attention to its node: at intervals, rotates some nodes back and forth and enlarges others for a moment.
class Jiggler : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void JiggleNow();

private:
    void OnEnabled() override;
    void OnFrame() override;

    std::vector<platform::Ref<platform::Node>> BackAndForth, Scale;
    float Delay = 0, JiggleDuration = 0; // in seconds
    float RotateAmount = 0;              // in degrees
    float PunchAmount = 1;               // factor by which the nodes in `Scale` are scaled
    platform::Seconds lastJiggle{};
};

} // namespace client
