#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A notice of a reward, which rises into the screen for a moment and flies off. All tasks complete when it is gone.
/// With `system` it is above everything else, otherwise among the dialogs.
class FlyUpText : public platform::Component {
public:
    using Delay = std::chrono::milliseconds;

    static platform::Task<void> Play(int etid, int amountGranted, Delay delay = {}, bool system = false);
    static platform::Task<void> Play(game::Grant grant, Delay delay = {}, bool system = false);
    /// Shows the grants one after another, each after the delay.
    static platform::Task<void> Play(std::vector<game::Grant> grants, Delay delay = {}, bool system = false);
    static platform::Task<void> PlayGeneric(std::string text, Delay delay = {}, bool system = false);
    /// Uses a layout with an animation of its own, which takes `duration`.
    static platform::Task<void> PlayCustom(int etid, int amountGranted, std::string path, platform::Seconds duration,
                                           Delay delay = {}, bool system = false);

    static void Describe(platform::Description& d);

protected:
    /// For layouts without anything to fill in.
    static platform::Task<void> PlayLayout(std::string path, Delay delay, bool system);
    platform::Ref<platform::OpacityGroup> CurrencyDisplayGroup;

private:
    /// Returns null if there is no such layout.
    static platform::Task<platform::Ref<FlyUpText>> Launch(std::string path, Delay delay, bool system);
    void Setup(int etid, int amountGranted);
    /// Plays the whole animation, then destroys the node.
    platform::Task<void> Fly();
    platform::Task<void> ShowIntroSplash();
    void OnTapToSkip() { Destroy(node); }

    platform::Ref<platform::Text> CurrencyAmount;
    platform::Ref<platform::Node> IconContainer;
    Delay extraDuration{}; // extra time on screen, for long texts
};

} // namespace client
