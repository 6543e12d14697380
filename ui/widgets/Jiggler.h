#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Description.h"

namespace client {

/// Draws attention: at intervals, rotates some objects back and forth and scales others.
class Jiggler : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void JiggleNow();

private:
    void OnEnabled() override;
    void OnFrame() override;

    std::vector<platform::Ref<platform::Node>> BackAndForth, Scale;
    float Delay = 0, JiggleDuration = 0; // seconds
    float RotateAmount = 0;              // degrees
    float PunchAmount = 1;               // scale
    platform::Seconds lastJiggle{};
};

} // namespace client
