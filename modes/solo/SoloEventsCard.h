#pragma once

#include "modes/solo/calendar/SoloMonthBar.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The solo puzzle on the page of events: the month, or, for players without one, today's board and what it would
/// bring.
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

    platform::Ref<StateSwitch> MetaSwitch;     // "meta", "nometa"
    platform::Ref<StateSwitch> ProgressSwitch; // "play", "wait"
    platform::Ref<StateSwitch> monthButton;    // "play", "done"
    platform::Ref<SoloMonthBar> monthBar;
    platform::Ref<platform::Text> CalendarDayDateLabel, CalendarRibbonLabel, LeagueRewards;
    platform::Ref<platform::Node> TodayCheck;
    std::vector<platform::Ref<platform::Node>> Stars;
    platform::Ref<TimeLeftLabel> TimerLabel;
};

/// Whether the player has not looked at today's puzzle on that page.
int CountUnseenSoloPuzzles();

} // namespace client
