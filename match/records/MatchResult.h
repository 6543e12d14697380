#pragma once

#include "match/rules/MatchHooks.h"
#include "platform/core/Task.h"

namespace client {

/// Returns the player's outcome. A player who concedes has lost, regardless of the scores. A cancelled match counts as
/// lost.
MatchEnding GetMatchOutcome(const Match& match, const game::QuibbletGamePlayer& me,
                            const game::QuibbletGamePlayer& opponent);
/// A match that was cancelled before it began counts as lost for both players.
MatchEnding GetOpponentMatchOutcome(MatchEnding playerOutcome, const Match& match);

// --- Rewards of a match. These functions compute the rewards, but do not grant them.

/// Returns the coins for a match. The first duel journey pays a fixed amount. Otherwise only won online matches pay:
/// nothing for duels, and nothing once the daily limit is reached. The amount is random until it is stored in the
/// player's record.
int GetCoinsReward(const Match& match, const game::QuibbletGameState& state, MatchEnding outcome);
/// Returns 0 for practice matches, and if the player conceded.
int GetCrownsReward(const Match& match, MatchEnding outcome);
/// Returns 0 unless the match was played for stakes.
int GetGemsReward(const Match& match, MatchEnding outcome);
int GetLeaguePointsReward(const Match& match, MatchEnding outcome);
/// Applies the player's active league booster.
int BoostLeaguePoints(int points);

bool IsDuelJourneyMatch(const Match& match);
/// Returns the event id of the duel journey that the match belongs to; 0 if there is none.
std::int64_t JourneyIdOf(const Match& match);
/// Whether the match belongs to a mode that keeps its own match on the device, such as the themed daily puzzle.
bool BelongsToMode(const Match& match);
/// Returns the name under which interstitial ads are scheduled in the match's mode; empty if the mode has no schedule
/// of its own.
std::string InterstitialModeOf(const Match& match);

// --- Names under which achievements refer to types of matches and opponents.
std::string TypeForAchievements(const Match& match);
std::string OpponentForAchievements(const Match& match, std::int64_t opponentId);

/// Returns none if a player is missing from the state.
std::optional<MatchResult> ResultOf(const Match& match, const game::QuibbletGameState& state);

/// Writes the result to the player's record, once per match, and then reports it to achievements. Returns the result,
/// which the match's mode may have changed.
platform::DetachedTask<MatchResult> RecordMatchComplete(MatchResult result);
/// Records several results and runs `additionalCommands`, in one save.
platform::DetachedTask<void> RecordMatches(std::vector<MatchResult> results,
                                           std::vector<game::PlayerCommand> additionalCommands);

/// Whether the player has not seen the result yet.
bool IsResultUnopened(const Match& match);

} // namespace client
