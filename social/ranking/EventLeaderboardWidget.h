#pragma once

#include "services/social/events/EventManager.h"
#include "social/profile/PlayerProfileWidget.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A row of a ranking.
struct EventLeaderboardCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Player.PlayerId); }
    PlayerProfile Player;
    int Rank = 0; // from 1; 0 for none
    std::int64_t Score = 0;
    std::vector<game::Grant> Prize; // for this rank
    std::string Board;              // a board whose score is known on this device, such as "elo"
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

/// Records, once per event, that the player has looked at it after its end.
void MarkEventEndSeen(const EventInstance& event);

/// What an EventLeaderboardWidget shows.
struct Ranking {
    /// Returns none if loading fails.
    std::function<platform::Task<std::optional<ListItems>>()> Load;
    /// The player's own row, for when the rows do not contain it.
    std::optional<EventLeaderboardCellData> Mine = {};
    std::optional<platform::Time> End = {};
    std::string TimeKey = {}; // the key of a text that contains the time left
    std::string MyName = {};  // replaces the player's own name
};
/// Returns the top `places` with their prizes, followed by the player if ranked below them.
Ranking MakeRanking(EventInstance event, size_t places = 100);

/// Loads the top `places`; empty if that fails.
platform::Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places);
/// Creates the rows in this order, without deleted players.
platform::Task<ListItems> MakeRankingRows(std::vector<EventLeaderboardMember> members, std::string board = {});

/// Returns the row to scroll to the top. Row `index` is then near the middle, and the top row is not cut off.
int TopRowAround(platform::RecyclingList& list, int index);
/// How much of the previous row stays visible at the top of the list, as a share of its height. It covers only the gap
/// between two rows, since the list fades there and a partly faded row looks torn.
constexpr float fadingPartOfRow = .1f;

/// A ranking that scrolls to the player, with the time left. A layout may have a loading sign, texts for an empty
/// ranking and for an error, a podium for the first places, and the player's own row below, which shows while it is out
/// of sight in the list, or always with `alwaysShowsMine`.
class EventLeaderboardWidget : public platform::Component {
public:
    /// Shows the event's ranking. Without an event, shows that it is over.
    void Setup(std::optional<EventInstance> event);
    void Show(Ranking ranking);

    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override;
    platform::Task<void> BeginRenderLeaderboard(Ranking ranking);
    platform::Task<void> ShowLoadingSign();
    void ShowMine(const EventLeaderboardCellData& row);
    /// Moves the first rows to the podium.
    void FillPodium(ListItems& rows);
    /// Loads the profiles that could not be loaded before.
    platform::Task<void> LoadMissingNames(ListItems rows);

    platform::Ref<ScrollingListView> Leaderboard;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> timerText; // the text in timerLabel
    platform::Ref<platform::Node> Busy, Empty, Failed, PodiumContainer;
    platform::Ref<EventLeaderboardCell> Mine;
    std::vector<platform::Ref<EventLeaderboardCell>> Podium;
    int myRow = -1; // the player's row in the list; -1 if it is not there
    bool alwaysShowsMine = false, isReady = false, isLoading = false;
};

} // namespace client
