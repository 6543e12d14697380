#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/AnimatedTextLabel.h"

namespace client {

/// An overlay that congratulates the player on a solved puzzle. A tap shortens its animation.
class CheerOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the text and completes when the overlay has disappeared.
    platform::Task<void> Show(std::string text);
    void Clear();

private:
    void OnTapped() { isSkipping = true; }
    /// Waits for this time, or until the player taps.
    platform::Task<void> Pause(std::chrono::milliseconds time);

    platform::Ref<platform::OpacityGroup> container;
    platform::Ref<AnimatedTextLabel> celebrationText, subText;
    bool isSkipping = false;
};

} // namespace client
