#pragma once

#include "services/social/events/EventManager.h"
#include "social/profile/PlayerProfileWidget.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The data of a player's row in a ranking.
struct EventLeaderboardCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Player.PlayerId); }
    PlayerProfile Player;
    int Rank = 0; // counted from 1; 0 if the player has no rank
    std::int64_t Score = 0;
    std::vector<game::Grant> Prize; // the prize for this rank
    /// The name of the leaderboard, such as "elo"; empty for events.
    std::string Board;
};

class EventLeaderboardCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override { OnNewDataReceived(); }

private:
    void OnNewDataReceived() override;

    platform::Ref<StateSwitch> RankSwitch;
    platform::Ref<platform::Node> MeContainer;
    platform::Ref<PlayerProfileWidget> Profile;
    platform::Ref<platform::Text> Rank;
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes;
};

/// Records that the player has looked at the event after its end. Does nothing while the event is running.
void MarkEventEndSeen(const EventInstance& event);

/// The content of an EventLeaderboardWidget.
struct Ranking {
    /// Loads the rows. Returns an empty optional if that fails.
    std::function<platform::Task<std::optional<ListItems>>()> Load;
    /// The player's own row. Used if the loaded rows do not contain the player.
    std::optional<EventLeaderboardCellData> Mine = {};
    std::optional<platform::Time> End = {};
    std::string TimeKey = {}; // key of the text that shows the remaining time
    std::string MyName = {};  // shown instead of the player's own name, unless empty
};
/// Returns a ranking of the first `places` players with their prizes. If the player ranks lower, the player's own row
/// follows.
Ranking CreateEventRanking(EventInstance event, size_t places = 100);

/// Loads the rows of the first `places` players; empty if that fails.
platform::Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places);
/// Creates a row for each member, in the given order. Leaves out deleted players.
platform::Task<ListItems> CreateRankingRows(std::vector<EventLeaderboardMember> members, std::string board = {});

/// Returns the index of the row that must be at the top of the list, so that row `index` is near the middle.
int FindTopRowToCenter(platform::RecyclingList& list, int index);
constexpr float visiblePartOfPreviousRow = .1f;

class EventLeaderboardWidget : public platform::Component {
public:
    /// Shows the event's ranking. Without an event, shows a text that the event is over.
    void Setup(std::optional<EventInstance> event);
    void Show(Ranking ranking);

    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override;
    platform::Task<void> BeginRenderLeaderboard(Ranking ranking);
    platform::Task<void> ShowBusyIfSlow();
    void ShowOwnRow(const EventLeaderboardCellData& row);
    /// Moves the first rows from the list to the podium.
    void FillPodium(ListItems& rows);
    /// Loads the profiles of players whose names are missing. Retries until all are loaded, or until the device is
    /// offline.
    platform::Task<void> LoadMissingNames(ListItems rows);

    platform::Ref<ScrollingListView> Leaderboard;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> timerText; // the text component inside timerLabel
    platform::Ref<platform::Node> Busy, Empty, Failed, PodiumContainer;
    platform::Ref<EventLeaderboardCell> Mine;
    std::vector<platform::Ref<EventLeaderboardCell>> Podium;
    int ownRowIndex = -1; // index of the player's row in the list; -1 if the list does not contain it
    bool alwaysShowsMine = false, isListInitialized = false, isLoading = false;
};

} // namespace client
