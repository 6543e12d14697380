#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One seat in a tournament, with an opponent's avatar or empty.
class SurvivorSeat : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void ShowOpponent(const std::string& picture);
    void ShowEmpty(bool isStillUnknown = false);
    /// Waits for `delay`, then animates that the opponent is eliminated.
    platform::Task<void> PlayElimination(std::chrono::milliseconds delay);
    /// Waits for `delay`, then animates that the opponent stays in the tournament.
    platform::Task<void> PlaySurvival(std::chrono::milliseconds delay);

private:
    void HideEffects();

    platform::Ref<StateSwitch> SeatState; // states: "bot", "empty", or "anon" for an unknown opponent
    platform::Ref<platform::Node> BotProfile, picturePlace;
    platform::Ref<platform::OpacityGroup> EliminatedEffect, SurviveEffect;
};

} // namespace client
