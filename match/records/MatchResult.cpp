#include "match/records/MatchResult.h"

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "match/records/CompletedMatches.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/MatchPerformance.h"
#include "services/social/matches/Match.h"

namespace game {

MatchResult GetMatchResult(const client::Match& match, const QuibbletGameState& state, std::int64_t player) {
    if (match.WasCancelled()) return MatchResult::Lost;
    if (match.Conceded) return match.ConcededBy == player ? MatchResult::Lost : MatchResult::Won;
    const std::int64_t winner = DetermineWinner(state);
    return winner == player ? MatchResult::Won : winner == 0 ? MatchResult::Draw : MatchResult::Lost;
}

std::optional<PlayerCommand> CreateLogMatchCompletedCommand(const LivePlayer& player, const client::Match& match,
                                                            const QuibbletGameState& state, int coinsAwarded) {
    const std::int64_t id = player.record.id();
    const auto* me = FindPlayer(state, id);
    const auto* opponent = FindOpponent(state, id);
    if (!me || !opponent || client::Contains(player.record.recent_matches_completed(), match.UniqueId)) return {};
    const MatchResult result = GetMatchResult(match, state, id);
    const std::int64_t winner = result == MatchResult::Won    ? id
                                : result == MatchResult::Draw ? 0
                                                              : opponent->player_id();
    LogMatchCompletedCommand completed;
    completed.set_match_id(match.UniqueId);
    completed.set_did_win(result == MatchResult::Won);
    completed.set_did_draw(result == MatchResult::Draw);
    completed.set_total_points(me->score());
    completed.set_difficulty(state.difficulty());
    *completed.mutable_my_performance() = GetPerformance(*me, state, winner);
    *completed.mutable_their_performance() = GetPerformance(*opponent, state, winner);
    completed.set_opponent_id(opponent->player_id());
    completed.set_was_cancelled(match.WasCancelled());
    completed.set_was_conceded(match.Conceded);
    completed.set_coins_awarded(coinsAwarded);
    completed.set_was_practice(match.IsPractice);
    return CreateLogMatchCompletedCommand(std::move(completed));
}

} // namespace game
