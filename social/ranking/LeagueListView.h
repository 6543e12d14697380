#pragma once

#include "social/ranking/LeagueCells.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// At which rank of this season the player has seen himself last, from 0 on; none for a new season.
std::optional<int> LastSeenLeagueRank();

/// The standings of a league. Call Init once, then render as often as needed.
class LeagueListView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// The first rows may be left out, for what is shown elsewhere.
    void RenderLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int startIndex = 0);
    /// The live standings, with the player in sight. With `usePlayersLast` the player has so many points less, stands
    /// where this list has shown him last, if that was further down, and can climb from there.
    void RenderLiveLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int playerScoreOffset,
                               bool usePlayersLast);
    /// From where the player was last to where he is now.
    platform::Task<void> AnimatePlayerToSpot();

    void ScrollToMyPosition(bool immediate);
    /// None when it is out of sight.
    LeagueLeaderboardCell* GetPlayerCell() const;

private:
    std::vector<ListCellItem*> Templates() const override { return {PlayerCell.Get(), BreakerCell.Get()}; }
    const ListCellItem* TemplateFor(const ListCellData& item) const override;

    platform::Task<void> LoadPlayers(EventLeaderboard standings);
    LeagueLeaderboardCell* CellAt(int index) const;
    /// -1 for none.
    int IndexOfPlayer() const;
    int IndexOfRank(int rank) const;
    int TopRowFor(int index) const;
    platform::Task<void> MoveRow(int from, int to);
    void MakeRoom(int from, int to);

    platform::Ref<ListCellItem> PlayerCell, BreakerCell;
    platform::Ref<platform::Text> MessageLabel;

    LeagueRows rows;
    EventLeaderboard board; // as it is, wherever the player is shown
    LeagueTier tier;
    bool usingPlayersLast = false;
    int loads = 0; // of players' names
};

} // namespace client
