#pragma once

#include "modes/solo/calendar/SoloMonthBar.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class SoloEventsCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void RenderSolo();
    void RenderLeaguePoints();
    void OnPlaySoloClicked();
    void OnPlaySoloMetaClicked();
    void OnPlaySoloHelpClicked();

    platform::Ref<StateSwitch> MetaSwitch;     // states: "meta" if the monthly calendar is enabled, else "nometa"
    platform::Ref<StateSwitch> ProgressSwitch; // states: "play", "wait"
    platform::Ref<StateSwitch> monthButton;    // states: "play", "done"
    platform::Ref<SoloMonthBar> monthBar;
    platform::Ref<platform::Text> CalendarDayDateLabel, CalendarRibbonLabel, LeagueRewards;
    platform::Ref<platform::Node> TodayCheck;
    std::vector<platform::Ref<platform::Node>> Stars;
    platform::Ref<TimeLeftLabel> TimerLabel;
};

/// Whether solo puzzles are unlocked and the player has not yet seen today's puzzle on the events page.
bool HasUnseenSoloPuzzle();

} // namespace client
