#pragma once

#include "modes/PlayClock.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/scene/Description.h"
#include "platform/widgets/Slider.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows ads while the player solves a board. A countdown of five seconds announces each ad. Does nothing for players
/// who see no ads.
class SoloInterstitials : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Prepares the ads for a board. `clock` is stopped during an ad. `isComplete` returns whether the board is solved.
    void Init(PlayClock& clock, std::function<bool()> isComplete);
    /// Schedules the next ad: one interval after the last one, but not within the next 30 seconds.
    void SetNextAdTime();
    /// Announces the next ad shortly before it is due, and then shows it. Called each frame while the play clock runs.
    void OnUpdate();
    /// Whether to show an ad after a completed board.
    static bool ShouldEndGameITT();

private:
    platform::Task<void> StartInterstitialFlow();

    platform::Ref<StateSwitch> InterstitialSwitch; // states: "header", "ad"
    platform::Ref<platform::Slider> InterstitialSlider;

    PlayClock* clock = nullptr; // owned by SoloGameScreen
    std::function<bool()> isComplete;
    std::optional<platform::Time> interstitialAt;
    bool isInterstitialFlowActive = false;
};

} // namespace client
