#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A banner that drops in from above, stays for a moment and fades out.
class ErrorBanner : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Starts from the top, even while the banner is shown.
    void Display();

private:
    platform::Ref<platform::OpacityGroup> ContainingCanvas;
    std::optional<platform::Vec2> InitialPosition; // where it comes to rest
    platform::Tween fadeIn, ActiveTween;
};

} // namespace client
