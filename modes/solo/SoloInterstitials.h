#pragma once

#include "modes/PlayClock.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/scene/Description.h"
#include "platform/widgets/Slider.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows ads during a board, each announced five seconds before, and schedules the next. Does nothing for players
/// without ads.
class SoloInterstitials : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// `clock` is stopped during an ad.
    void Init(PlayClock& clock, std::function<bool()> isComplete);
    /// Restarts the interval to the next ad: when a board begins, an ad ends, or the player buys something.
    void SetNextAdTime();
    /// Called each frame while the play clock runs.
    void OnUpdate();
    /// Whether an ad may follow the end of a board.
    static bool ShouldEndGameITT();

private:
    platform::Task<void> StartInterstitialFlow();

    platform::Ref<StateSwitch> InterstitialSwitch; // "header", "ad"
    platform::Ref<platform::Slider> InterstitialSlider;

    PlayClock* clock = nullptr; // owned by the screen
    std::function<bool()> isComplete;
    std::optional<platform::Time> interstitialAt;
    bool isInterstitialFlowActive = false;
};

} // namespace client
