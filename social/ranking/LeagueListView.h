#pragma once

#include "social/ranking/LeagueCells.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

/// Returns the rank, from 0, that the player had when the standings were last shown in this season. Empty if they were
/// not shown yet.
std::optional<int> GetLastSeenLeagueRank();

/// The list of a league's standings. Call Init before the first Render function.
class LeagueListView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// Shows the standings from row `startIndex` on. The caller may show the first rows elsewhere.
    void RenderLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int startIndex = 0);
    /// Shows the current standings. If `usePlayersLast` is true and the player's rank has improved, first shows the
    /// player at the last seen rank. AnimatePlayerToSpot then moves the player up to the current rank.
    void RenderLiveLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int playerScoreOffset,
                               bool usePlayersLast);
    /// Animates the player's row from the last seen rank to the current one.
    platform::Task<void> AnimatePlayerToSpot();

    void ScrollToMyPosition(bool immediate);
    /// Returns the player's row. Null if the player has no row, or if it is scrolled out of view.
    LeagueLeaderboardCell* GetPlayerCell() const;

private:
    std::vector<ListCellItem*> Templates() const override { return {PlayerCell.Get(), BreakerCell.Get()}; }
    const ListCellItem* TemplateFor(const ListCellData& item) const override;

    platform::Task<void> LoadMissingProfiles(EventLeaderboard standings);
    LeagueLeaderboardCell* GetCell(int index) const;
    /// Returns the index of the player's row; -1 if there is none.
    int IndexOfPlayer() const;
    int IndexOfRank(int rank) const;
    int FindTopRow(int index) const;
    platform::Task<void> AnimateRowToIndex(int from, int to);
    void AnimateRowsIntoGap(int from, int to);

    platform::Ref<ListCellItem> PlayerCell, BreakerCell;
    platform::Ref<platform::Text> MessageLabel;

    LeagueRows rows;
    EventLeaderboard currentStandings; // the current standings, even while the list shows the player at an earlier rank
    LeagueTier tier;
    bool usingPlayersLast = false; // whether the list shows the player at the last seen rank, not at the current one
    int latestLoad = 0;            // number of the latest call of LoadMissingProfiles; earlier calls stop
};

} // namespace client
