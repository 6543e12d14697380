#include "match/lifecycle/SettledMatches.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/records/MatchResult.h"
#include "state/LivePlayer.h"

namespace client {

namespace {

/// None where it is in the record already, or its board is not to be had.
platform::Errand<std::optional<MatchResult>> FindResult(Match match) {
    if (!OnlineMatches() || Contains(GameState::Player->record.recent_matches_completed(), match.UniqueId))
        co_return std::nullopt;
    const auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
    co_return state ? ResultOf(match, *state) : std::nullopt;
}

} // namespace

platform::Errand<void> SettleMatches(std::vector<Match> matches, bool isTold) {
    for (const Match& match : matches)
        if (const auto result = co_await FindResult(match)) co_await RecordMatchComplete(*result, isTold);
}

platform::Errand<void> SettleMatches(std::vector<Match> matches, std::vector<game::PlayerCommand> more) {
    std::vector<MatchResult> results;
    for (const Match& match : matches)
        if (auto result = co_await FindResult(match)) results.push_back(std::move(*result));
    co_await RecordMatches(std::move(results), std::move(more));
}

} // namespace client
