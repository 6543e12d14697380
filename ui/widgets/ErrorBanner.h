#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A banner that drops in from the top of the screen, stays for a moment and fades out.
class ErrorBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the banner. If it is already shown, the animation starts again.
    void Display();

private:
    platform::Ref<platform::OpacityGroup> ContainingCanvas;
    std::optional<platform::Vec2> InitialPosition; // position of the banner while it stays on screen
    platform::Tween fadeIn, ActiveTween;
};

} // namespace client
