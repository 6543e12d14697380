#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// "You got this": rises into the screen for a moment, and flies off. Each task ends when it has gone. Shown above
/// everything on the system canvas, else among the dialogs.
class FlyUpText : public platform::Component {
public:
    using Delay = std::chrono::milliseconds;

    static platform::Task<void> Play(int etid, int amountGranted, Delay delay = {}, bool system = false);
    static platform::Task<void> Play(game::Grant grant, Delay delay = {}, bool system = false);
    /// One after another, each after the delay.
    static platform::Task<void> Play(std::vector<game::Grant> grants, Delay delay = {}, bool system = false);
    static platform::Task<void> PlayGeneric(std::string text, Delay delay = {}, bool system = false);
    /// With a layout that moves by itself for so long.
    static platform::Task<void> PlayCustom(int etid, int amountGranted, std::string path, platform::Seconds duration,
                                           Delay delay = {}, bool system = false);

    static void Describe(platform::Description& d);

protected:
    /// For layouts in which nothing is left to fill in.
    static platform::Task<void> PlayLayout(std::string path, Delay delay, bool system);
    platform::Ref<platform::OpacityGroup> CurrencyDisplayGroup;

private:
    /// Empty when there is no such layout.
    static platform::Task<platform::Ref<FlyUpText>> Launch(std::string path, Delay delay, bool system);
    void Setup(int etid, int amountGranted);
    /// The whole way, until it has gone.
    platform::Task<void> Fly();
    platform::Task<void> ShowIntroSplash();
    void OnTapToSkip() { Destroy(node); }

    platform::Ref<platform::Text> CurrencyAmount;
    platform::Ref<platform::Node> IconContainer;
    Delay stay{}; // before it flies off
};

} // namespace client
