#pragma once

#include "services/social/events/EventManager.h"
#include "social/profile/PlayerProfileWidget.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A player's place in the ranking of an event.
struct EventLeaderboardCellData : ListCellData {
    PlayerProfile Player;
    int Rank = 0, Score = 0; // the first place is 1
};

class EventLeaderboardCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<StateSwitch> RankSwitch;
    platform::Ref<platform::Node> MeContainer;
    platform::Ref<PlayerProfileWidget> Profile;
    platform::Ref<platform::Text> Rank;
};

/// The best players, so many at most; nobody when the service does not tell.
platform::Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places);

/// The ranking of an event on a small place, with the player in sight, and how long it runs.
class EventLeaderboardWidget : public platform::Component {
public:
    /// None: it is over.
    void Setup(std::optional<EventInstance> event);

    static void Describe(platform::Description& d);

private:
    platform::Task<void> BeginRenderLeaderboard(EventInstance event);

    platform::Ref<ScrollingListView> Leaderboard;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> timerText; // its own
    bool isReady = false;
};

} // namespace client
