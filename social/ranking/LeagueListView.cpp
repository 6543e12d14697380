#include "social/ranking/LeagueListView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/motion/Move.h"
#include "services/social/leagues/LeagueManager.h"
#include "services/social/SocialManager.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace platform;
using namespace std::chrono_literals;

namespace {

const std::string lastSeenRankCounter = "league_last_seen_rank", lastSeenSeasonCounter = "league_last_seen_season";

int CurrentSeason() {
    const auto& social = ServiceLocator::Social;
    return social && social->Leagues ? social->Leagues->CurrentSeason() : -1;
}

void SaveCounter(const std::string& counter, int value) {
    if (game::GetCounterValue(*GameState::Player, counter) != value)
        WrapErrors(Enqueue(game::CreateSetCounterCommand(counter, value)));
}

} // namespace

std::optional<int> GetLastSeenLeagueRank() {
    const auto& counters = GameState::Player->record.counters();
    const auto found = counters.find(lastSeenRankCounter);
    const bool isCurrentSeason =
        found != counters.end() && game::GetCounterValue(*GameState::Player, lastSeenSeasonCounter) == CurrentSeason();
    return isCurrentSeason ? std::optional(found->second) : std::nullopt;
}

void LeagueListView::Describe(Description& d) {
    ListViewBase::Describe(d);
    d.Bind<&LeagueListView::PlayerCell, &LeagueListView::BreakerCell>();
    d.Optional<&LeagueListView::MessageLabel>();
}

const ListCellItem* LeagueListView::TemplateFor(const ListCellData& item) const {
    return static_cast<const LeagueLeaderboardCellData&>(item).Record ? PlayerCell.Get() : BreakerCell.Get();
}

void LeagueListView::RenderLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int startIndex) {
    rows = CreateLeagueRows(standings, leagueTier, startIndex);
    Populate({rows.begin(), rows.end()});
    SafeSetActive(MessageLabel, false); // hidden by default; only RenderLiveLeaderboard shows this label
    WrapErrors(LoadMissingProfiles(standings));
}

/// Loads the missing profiles of the listed players. Retries until all are loaded, the game is offline, or another
/// leaderboard is shown.
Task<void> LeagueListView::LoadMissingProfiles(EventLeaderboard standings) {
    const int loadNumber = ++latestLoad;
    for (auto retryDelay = 5000ms; loadNumber == latestLoad && ServiceLocator::Social;
         retryDelay = std::min(2 * retryDelay, 60000ms)) {
        const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
        std::vector<std::int64_t> missingPlayers;
        for (const auto& member : standings.Members)
            if (!social->GetCachedProfile(member.PlayerId)) missingPlayers.push_back(member.PlayerId);
        if (missingPlayers.empty()) co_return;
        const std::size_t requested = missingPlayers.size();
        const auto loadedProfiles = co_await social->LoadPlayerProfiles(std::move(missingPlayers));
        if (!loadedProfiles.empty()) Refresh();
        if (loadedProfiles.size() == requested || social->IsOffline()) co_return; // retrying is useless while offline
        co_await Wait(retryDelay);
    }
}

void LeagueListView::RenderLiveLeaderboard(EventLeaderboard standings, LeagueTier leagueTier, int playerScoreOffset,
                                           bool usePlayersLast) {
    currentStandings = std::move(standings);
    tier = std::move(leagueTier);
    const auto previousRank = GetLastSeenLeagueRank();
    usingPlayersLast = usePlayersLast && previousRank && currentStandings.Me;
    // If the player's rank has improved, first shows the player at the last seen rank, so that the row can then move
    // up. If the rank has worsened, shows the new rank at once.
    const EventLeaderboard shownStandings =
        usingPlayersLast
            ? WithPlayerAtRank(currentStandings, std::max(*previousRank, currentStandings.Me->Rank), playerScoreOffset)
            : currentStandings;
    RenderLeaderboard(shownStandings, tier);
    SafeSetActive(MessageLabel, true);
    SafeSetText(MessageLabel, DescribeLeaguePosition(currentStandings, tier));
    if (shownStandings.Me) SaveCounter(lastSeenRankCounter, shownStandings.Me->Rank);
    SaveCounter(lastSeenSeasonCounter, CurrentSeason());
    ScrollToMyPosition(true);
}

// --- The player's position

int LeagueListView::IndexOfPlayer() const {
    const auto found = std::ranges::find(rows, true, [](const auto& row) { return row->IsMe; });
    return found == rows.end() ? -1 : int(found - rows.begin());
}

int LeagueListView::IndexOfRank(int rank) const {
    const auto found =
        std::ranges::find_if(rows, [&](const auto& row) { return row->Record && row->Record->Rank == rank; });
    return found == rows.end() ? -1 : int(found - rows.begin());
}

LeagueLeaderboardCell* LeagueListView::GetCell(int index) const {
    return dynamic_cast<LeagueLeaderboardCell*>(GetCellViewAtDataIndex(index));
}

LeagueLeaderboardCell* LeagueListView::GetPlayerCell() const { return GetCell(IndexOfPlayer()); }

int LeagueListView::FindTopRow(int index) const {
    int top = FindTopRowToCenter(*Scroller, index);
    while (top > 0 && top < index && !rows[size_t(top)]->Record) ++top;
    int zoneLine = top - 1;
    while (zoneLine > 0 && rows[size_t(zoneLine)]->Record) --zoneLine;
    const auto startOf = [this](int row) { return Scroller->GetScrollPositionForDataIndex(row); };
    const bool zoneLineFits = zoneLine > 0 && startOf(index + 2) - startOf(zoneLine - 1) < Scroller->ViewportSize();
    return zoneLineFits ? zoneLine - 1 : top;
}

void LeagueListView::ScrollToMyPosition(bool immediate) {
    const int index = IndexOfPlayer();
    if (index < 0) return;
    if (immediate)
        Scroller->JumpToDataIndex(FindTopRow(index), {.cellOffset = -visiblePartOfPreviousRow});
    else
        WrapErrors(DelayScroll(FindTopRow(index), 200ms, 0, -visiblePartOfPreviousRow, 500ms));
}

// --- The animation of the player's row to a higher rank

Task<void> LeagueListView::AnimatePlayerToSpot() {
    if (!usingPlayersLast || !currentStandings.Me) co_return;
    const int from = IndexOfPlayer(), to = IndexOfRank(currentStandings.Me->Rank);
    if (from < 0 || to < 0) co_return;
    if (from != to) co_await AnimateRowToIndex(from, to);
    RenderLiveLeaderboard(currentStandings, tier, 0, false);
    if (LeagueLeaderboardCell* cell = GetCell(to)) {
        cell->RankContainer->SetScale(1.3f);
        co_await ScaleTo(*cell->RankContainer, 1, {1s, Ease::InCubic});
    }
}

/// Animates the player's row to its new rank. Enlarges a copy of the row, scrolls the list underneath the copy, and
/// then shrinks the copy to its normal size.
Task<void> LeagueListView::AnimateRowToIndex(int from, int to) {
    Ref<Node> rowCopy;
    if (LeagueLeaderboardCell* cell = GetCell(from)) {
        rowCopy = CopyLook(*cell->node, cell->node->Parent());
        rowCopy->SetParent(Scroller->node.Get(), Keep::PlaceOnScreen);
        cell->Content->opacity = 0;
        co_await ScaleTo(*rowCopy, 1.1f, {500ms, Ease::OutCubic});
    }
    const int top = FindTopRow(to);
    const ListJump jump{.cellOffset = -visiblePartOfPreviousRow, .timing = {1s, Ease::InOutCubic}};
    if (rowCopy) {
        const float startY = Scroller->GetScrollPositionForDataIndex(from) - Scroller->ScrollPosition();
        const float endY = Scroller->GetScrollPositionForDataIndex(to) - Scroller->ScrollPositionOf(top, jump);
        MoveYTo(*rowCopy, rowCopy->AnchoredPosition().y + startY - endY, jump.timing);
    }
    co_await Scroller->JumpToDataIndex(top, jump);
    AnimateRowsIntoGap(from, to);
    if (rowCopy) co_await ScaleTo(*rowCopy, 1, {500ms, Ease::InCubic});
    DestroyNow(rowCopy);
}

/// Moves the rows between the player's new and old rank by one place, into the gap that the player's row has left. The
/// lines between zones do not move.
void LeagueListView::AnimateRowsIntoGap(int from, int to) {
    const int step = from > to ? 1 : -1;
    for (int index = to; index != from; index += step) {
        LeagueLeaderboardCell* cell = GetCell(index);
        if (!cell) continue;
        int neighborIndex = index + step;
        while (!rows[size_t(neighborIndex)]->Record) neighborIndex += step;
        const float distance =
            Scroller->GetScrollPositionForDataIndex(neighborIndex) - Scroller->GetScrollPositionForDataIndex(index);
        MoveYTo(*cell->Content->node, -distance, {500ms, Ease::OutCubic});
    }
}

} // namespace client
