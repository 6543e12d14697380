#pragma once

#include "modes/solo/calendar/SoloMetaCalendar.h"
#include "modes/solo/calendar/SoloMonthBar.h"
#include "modes/solo/SoloModeManager.h"
#include "ui/ScreenView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The screen for the month of solo puzzles: the calendar, the streak, the chests, and a button for the next board.
class SoloMetaView : public ScreenView {
public:
    static void Describe(platform::Description& d);

    void OnShowing(bool back) override;
    void OnShown(bool back) override;

private:
    void Render();
    void RenderStreak();
    void RenderPlayButton();
    /// Grants the chests that the player has reached. With `onlyOfPastMonths`, ignores the chests of the current month.
    platform::Task<void> ClaimRewards(bool onlyOfPastMonths);

    void OnPlayClicked();
    void OnHelpClicked();
    void OnClaimRewardsClicked() { WrapErrors(ClaimRewards(false)); }

    platform::Ref<SoloMetaCalendar> soloMetaCalendar;
    platform::Ref<SoloMonthBar> monthBar;
    platform::Ref<platform::Node> StreakContainer, StreakXContainer;
    platform::Ref<platform::Text> StreakAmountLabel;
    platform::Ref<TimeLeftLabel> nextPuzzleLabel;
    platform::Ref<StateSwitch> buttonSwitch; // states: "playFree", "playAd", "off"
    std::vector<platform::Ref<platform::Text>> buttonLabel;

    int dayIndexForPlayButton = -1;
};

} // namespace client
