#include "match/lifecycle/MissedResults.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/records/CompletedMatches.h"
#include "match/records/MatchResult.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"

namespace client {

namespace {

bool IsRecorded(const Match& match) {
    return Contains(GameState::Player->record.recent_matches_completed(), match.UniqueId);
}

/// Returns the result of the match; none if it is already recorded, or if the board is unavailable.
platform::DetachedTask<std::optional<MatchResult>> FindUnrecordedResult(Match match) {
    if (!OnlineMatches() || IsRecorded(match)) co_return std::nullopt;
    const auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
    co_return state ? ResultOf(match, *state) : std::nullopt;
}

} // namespace

platform::DetachedTask<void> RecordMissedResults(std::vector<Match> matches) {
    for (const Match& match : matches)
        if (const auto result = co_await FindUnrecordedResult(match)) co_await RecordMatchComplete(*result);
}

platform::DetachedTask<void> RecordMissedResults(std::vector<Match> matches,
                                                 std::vector<game::PlayerCommand> extraCommands) {
    std::vector<MatchResult> results;
    for (const Match& match : matches)
        if (auto result = co_await FindUnrecordedResult(match)) results.push_back(std::move(*result));
    co_await RecordMatches(std::move(results), std::move(extraCommands));
}

platform::DetachedTask<void> DiscardCancelledMatches() {
    if (!OnlineMatches() || !GameState::Player) co_return;
    std::vector<game::PlayerCommand> commands;
    for (const auto& [id, match] : OnlineMatches()->AllMatches()) {
        if (!match.HasEnded() || !match.WasCancelled() ||
            !GameState::Player->record.match_opponent_win_streaks().contains(id))
            continue;
        game::LogMatchCompletedCommand completed;
        completed.set_match_id(id);
        completed.set_was_cancelled(true);
        commands.push_back(game::CreateLogMatchCompletedCommand(std::move(completed)));
    }
    if (!commands.empty()) co_await EnqueueTogether(std::move(commands));
}

HeadToHeadWins CountWins(std::int64_t opponentId) {
    HeadToHeadWins wins;
    if (const auto recordedStats = game::GetVersusStats(GameState::Player->record, opponentId))
        wins = {recordedStats->my_stats().games_won(), recordedStats->their_stats().games_won()};
    if (!OnlineMatches()) return wins;
    for (const auto& [id, match] : OnlineMatches()->AllMatches()) {
        if (match.OpponentId() != opponentId || !match.IsComplete() || match.WasCancelled() || IsRecorded(match))
            continue;
        wins.Mine += match.HasWon();
        wins.Theirs += !match.HasWon() && !match.WasDraw();
    }
    return wins;
}

} // namespace client
