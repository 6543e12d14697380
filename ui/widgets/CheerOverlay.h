#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/AnimatedTextLabel.h"

namespace client {

/// Celebrates a solved puzzle. A tap shortens the animation.
class CheerOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Completes when the overlay is gone.
    platform::Task<void> Show(std::string text);
    void Clear();

private:
    void OnTapped() { isSkipping = true; }
    /// Ends early when the player taps.
    platform::Task<void> Pause(std::chrono::milliseconds time);

    platform::Ref<platform::OpacityGroup> container;
    platform::Ref<AnimatedTextLabel> celebrationText, subText;
    bool isSkipping = false;
};

} // namespace client
