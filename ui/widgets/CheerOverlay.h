#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/AnimatedTextLabel.h"

namespace client {

/// Cheers over a puzzle that is solved. A tap hurries it.
class CheerOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Ends when it has gone again.
    platform::Task<void> Show(std::string text);
    void Clear();

private:
    void OnTapped() { isHurried = true; }
    /// Less when the player taps.
    platform::Task<void> Pause(std::chrono::milliseconds time);

    platform::Ref<platform::OpacityGroup> container;
    platform::Ref<AnimatedTextLabel> celebrationText, subText;
    bool isHurried = false;
};

} // namespace client
