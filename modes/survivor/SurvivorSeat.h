#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One of the many in a tournament: a picture, or an empty seat.
class SurvivorSeat : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Seat(const std::string& picture);
    void Empty(bool isStillUnknown = false);
    /// He drops out before the player's eyes, a moment later.
    platform::Task<void> DropOut(std::chrono::milliseconds delay);
    /// He is still in, which shows a moment later.
    platform::Task<void> Survive(std::chrono::milliseconds delay);

private:
    void HideEffects();

    platform::Ref<StateSwitch> SeatState; // "anon", "bot" or "empty"
    platform::Ref<platform::Node> BotProfile, picturePlace;
    platform::Ref<platform::OpacityGroup> EliminatedEffect, SurviveEffect;
};

} // namespace client
