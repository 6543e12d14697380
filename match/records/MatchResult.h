#pragma once

#include "match/rules/MatchHooks.h"
#include "platform/core/Task.h"

namespace client {

/// Returns how the match has ended for `me`. A player who concedes has lost, regardless of the scores. A cancelled
/// match counts as lost.
MatchEnding GetMatchOutcome(const Match& match, const game::QuibbletGamePlayer& me,
                            const game::QuibbletGamePlayer& opponent);
/// Returns the opponent's outcome, which is normally the opposite of the player's. Only a cancelled match counts as
/// lost for both (see Match::WasCancelled).
MatchEnding GetOpponentMatchOutcome(MatchEnding playerOutcome, const Match& match);

// --- Rewards of a match. These functions compute the rewards, but do not grant them.

/// Returns the coins that the player gets for the match. A random amount changes with each call, until it is stored in
/// the player's record.
int GetCoinsReward(const Match& match, const game::QuibbletGameState& state, MatchEnding outcome);
int GetCrownsReward(const Match& match, MatchEnding outcome);
/// Returns the gems that the player gets: the prize for a victory, or the buy-in for a draw. A victory returns only the
/// buy-in if the opponent has not paid, and nothing if the player has not paid.
int GetGemsReward(const Match& match, MatchEnding outcome);
int GetLeaguePointsReward(const Match& match, MatchEnding outcome);
/// Returns `points`, increased by the player's league booster if one is active.
int BoostLeaguePoints(int points);

bool IsDuelJourneyMatch(const Match& match);
/// Returns the event id of the duel journey that the match belongs to; 0 if there is none.
std::int64_t JourneyIdOf(const Match& match);
/// Whether this is a match without an online opponent that belongs to a game mode, such as the duel journey.
bool BelongsToMode(const Match& match);
/// Returns the name under which interstitial ads are scheduled in the match's mode; empty if the mode has no schedule
/// of its own.
std::string InterstitialModeOf(const Match& match);

// --- Names under which achievements refer to types of matches and opponents.
std::string TypeForAchievements(const Match& match);
std::string OpponentForAchievements(const Match& match, std::int64_t opponentId);

/// Computes the result of a match that is over. Returns none if one of the players is missing from the state.
std::optional<MatchResult> ResultOf(const Match& match, const game::QuibbletGameState& state);

/// Records the end of a match and grants its rewards, unless this has already been done. Returns the result. After a
/// match of a game mode, it also contains the rewards that the mode has granted.
platform::DetachedTask<MatchResult> RecordMatchComplete(MatchResult result);
/// Records several results and runs `additionalCommands`, in one save.
platform::DetachedTask<void> RecordMatches(std::vector<MatchResult> results,
                                           std::vector<game::PlayerCommand> additionalCommands);

/// Whether the player's record does not contain the match's result yet, for example because the match is still running.
bool IsResultUnrecorded(const Match& match);

} // namespace client
