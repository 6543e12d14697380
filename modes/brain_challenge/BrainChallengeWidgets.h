#pragma once

#include "modes/brain_challenge/BrainDays.h"

namespace client {

/// Home's card of the brain challenge.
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

/// How long is still to be played today. Layouts put it where that matters.
class DailyBrainChallengeWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    platform::Ref<platform::Node> container;
    platform::Ref<platform::Text> timerLabel;
    bool checkMatch = false; // only on the board of a match that counts
};

} // namespace client
