#pragma once

#include "modes/brain_challenge/BrainDays.h"

namespace client {

/// The brain challenge's card on the home screen.
class DailyBrainChallengeCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { Setup(); }
    void OnFirstFrame() override;
    void Setup();
    void OnClick();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> timerLabel;
    platform::Ref<BrainDays> days;
};

/// Shows how long the player must still play to reach today's goal.
class DailyBrainChallengeWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    platform::Ref<platform::Node> container;
    platform::Ref<platform::Text> timerLabel;
    bool checkMatch = false; // if true, the widget is visible only on the board of a classic match
};

} // namespace client
