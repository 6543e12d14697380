#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// A short notice that flies across the screen, mostly to show a reward that the player has received.
class FlyUpText : public platform::Component {
public:
    using Delay = std::chrono::milliseconds;

    static platform::Task<void> Play(int etid, int amountGranted, Delay delay = {}, bool system = false);
    static platform::Task<void> Play(game::Grant grant, Delay delay = {}, bool system = false);
    /// Shows a notice for each grant, one after another. Waits for `delay` before each.
    static platform::Task<void> Play(std::vector<game::Grant> grants, Delay delay = {}, bool system = false);
    static platform::Task<void> PlayGeneric(std::string text, Delay delay = {}, bool system = false);
    /// Shows a notice with the layout `path`, which has its own animation. `duration` is the length of that animation.
    static platform::Task<void> PlayCustom(int etid, int amountGranted, std::string path, platform::Seconds duration,
                                           Delay delay = {}, bool system = false);

    static void Describe(platform::Description& d);

protected:
    /// Shows a notice from a layout in which no amount or icon has to be filled in.
    static platform::Task<void> PlayLayout(std::string path, Delay delay, bool system);
    platform::Ref<platform::OpacityGroup> CurrencyDisplayGroup;

private:
    /// Waits for `delay`, then creates the notice from a layout. Returns null if that fails.
    static platform::Task<platform::Ref<FlyUpText>> Launch(std::string path, Delay delay, bool system);
    void Setup(int etid, int amountGranted);
    /// Plays the whole animation, then destroys the node.
    platform::Task<void> Fly();
    platform::Task<void> ShowIntroSplash();
    void OnTapToSkip() { Destroy(node); }

    platform::Ref<platform::Text> CurrencyAmount;
    platform::Ref<platform::Node> IconContainer;
    Delay extraDuration{}; // extra time on screen for long texts
};

} // namespace client
