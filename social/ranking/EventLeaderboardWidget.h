#pragma once

#include "services/social/events/EventManager.h"
#include "social/profile/PlayerProfileWidget.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A player's place in a ranking.
struct EventLeaderboardCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Player.PlayerId); }
    PlayerProfile Player;
    int Rank = 0; // the first place is 1; 0 for who has none
    std::int64_t Score = 0;
    std::vector<game::Grant> Prize; // of that place
    std::string Board;              // a ranking of what the game knows of its player itself, such as "elo"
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

/// The player looks at an event that is over: noted once for each.
void NoteOverSeen(const EventInstance& event);

/// What an EventLeaderboardWidget shows.
struct Ranking {
    /// None when it cannot be had now.
    std::function<platform::Task<std::optional<ListItems>>()> Load;
    /// What stands in the row of the player where he is not among them.
    std::optional<EventLeaderboardCellData> Mine = {};
    std::optional<platform::Time> End = {};
    std::string TimeKey = {}; // of a text around the time that is left
    std::string MyName = {};  // what he is called there, instead of his name
};
/// The first ones with the prizes of their places, and the player behind them if he has one further down.
Ranking RankingOf(EventInstance event, size_t places = 100);

/// The best players, so many at most; nobody when the service does not tell.
platform::Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places);
/// A row for each, in their order, as far as they still play.
platform::Task<ListItems> MakeRankingRows(std::vector<EventLeaderboardMember> members, std::string board = {});

/// The row at which a list rests with that one in the middle, or almost: none is cut at the top.
int TopRowAround(platform::RecyclingList& list, int index);
/// So much of a row lies above that one, where the list fades: the gap alone, as an edge there would look torn.
constexpr float fadingPartOfRow = .1f;

/// A ranking with the player in sight, and how long it runs. A layout may have a sign that it loads, a word for an
/// empty one and for one that cannot be had, a podium for the first places above, and below the player's own row, which
/// shows while he is out of sight in the list, or always where it says so.
class EventLeaderboardWidget : public platform::Component {
public:
    /// None: it is over.
    void Setup(std::optional<EventInstance> event);
    void Show(Ranking ranking);

    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override;
    platform::Task<void> BeginRenderLeaderboard(Ranking ranking);
    platform::Task<void> ShowThatItLoads();
    void ShowMine(const EventLeaderboardCellData& row);
    /// Takes them out of the rows.
    void FillPodium(ListItems& rows);
    /// Who could not be named yet is asked for again.
    platform::Task<void> LoadMissingNames(ListItems rows);

    platform::Ref<ScrollingListView> Leaderboard;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> timerText; // its own
    platform::Ref<platform::Node> Busy, Empty, Failed, PodiumContainer;
    platform::Ref<EventLeaderboardCell> Mine;
    std::vector<platform::Ref<EventLeaderboardCell>> Podium;
    int myRow = -1; // in the list; -1 when he does not stand there
    bool alwaysShowsMine = false, isReady = false, isLoading = false;
};

} // namespace client
