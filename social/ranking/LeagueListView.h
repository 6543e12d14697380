#pragma once

#include "social/ranking/LeagueCells.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// Returns the rank, from 0, at which the player last saw the standings of this season; none for a new season.
std::optional<int> LastSeenLeagueRank();

/// The standings of a league. Call Init once, then render as often as needed.
class LeagueListView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// Leaves out the first rows, which may be shown elsewhere.
    void RenderLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int startIndex = 0);
    /// Shows the live standings and scrolls to the player. With `usePlayersLast`, the player has `playerScoreOffset`
    /// fewer points and stands at the last seen rank, if that was lower, ready to climb.
    void RenderLiveLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int playerScoreOffset,
                               bool usePlayersLast);
    /// Moves the player from the last seen rank to the current one.
    platform::Task<void> AnimatePlayerToSpot();

    void ScrollToMyPosition(bool immediate);
    /// Returns null if it is out of sight.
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
    void ShiftRows(int from, int to);

    platform::Ref<ListCellItem> PlayerCell, BreakerCell;
    platform::Ref<platform::Text> MessageLabel;

    LeagueRows rows;
    EventLeaderboard board; // the real standings, wherever the player is shown
    LeagueTier tier;
    bool usingPlayersLast = false;
    int latestLoad = 0; // number of the latest load of profiles; older ones stop
};

} // namespace client
