#include "match/lifecycle/SettledMatches.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/records/MatchResult.h"
#include "state/LivePlayer.h"

namespace client {

platform::Errand<void> SettleMatches(std::vector<Match> matches, bool isTold) {
    for (const Match& match : matches) {
        if (!OnlineMatches() || Contains(GameState::Player->record.recent_matches_completed(), match.UniqueId))
            continue;
        const auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
        if (const auto result = state ? ResultOf(match, *state) : std::nullopt)
            co_await RecordMatchComplete(*result, isTold);
    }
}

} // namespace client
