#pragma once

#include "modes/PlayClock.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/scene/Description.h"
#include "platform/widgets/Slider.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Announces the ad that comes while a board is played, five seconds before it, and plans the next. Where the player
/// sees no ads, nothing ever happens here.
class SoloInterstitials : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The clock stands still during the ad.
    void Init(PlayClock& clock, std::function<bool()> isComplete);
    /// Anew from now on: the player begins on a board, an ad is over, or he has bought himself free.
    void SetNextAdTime();
    /// Called while the board is played.
    void OnUpdate();
    /// Whether one may follow the end of a board.
    static bool ShouldEndGameITT();

private:
    platform::Task<void> StartInterstitialFlow();

    platform::Ref<StateSwitch> InterstitialSwitch; // "header", "ad"
    platform::Ref<platform::Slider> InterstitialSlider;

    PlayClock* clock = nullptr; // of the screen around it
    std::function<bool()> isComplete;
    std::optional<platform::Time> interstitialAt;
    bool isInterstitialFlowActive = false;
};

} // namespace client
