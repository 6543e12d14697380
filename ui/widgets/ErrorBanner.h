#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Drops in from above, stays for a moment and fades away.
class ErrorBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// From the top, also while it shows.
    void Display();

private:
    platform::Ref<platform::OpacityGroup> ContainingCanvas;
    std::optional<platform::Vec2> InitialPosition; // where it comes to rest
    platform::Tween fadeIn, ActiveTween;
};

} // namespace client
