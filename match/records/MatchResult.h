#pragma once

#include "match/rules/MatchNews.h"
#include "platform/core/Task.h"

namespace client {

/// Whoever gives up has lost, whatever the scores say.
MatchEnding GetMatchOutcome(const Match& match, const game::QuibbletGamePlayer& me,
                            const game::QuibbletGamePlayer& opponent);
/// Nobody has won a match that was given up before it began.
MatchEnding GetOpponentMatchOutcome(MatchEnding mine, const Match& match);

// --- What a match brings. Nothing is given here.

/// Drawn by lot, until the player's record holds what he got.
int GetCoinsReward(const Match& match, const game::QuibbletGameState& state, MatchEnding outcome);
/// None for a match that the player has given up.
int GetCrownsReward(const Match& match, MatchEnding outcome);
/// Of a match for stakes.
int GetGemsReward(const Match& match, MatchEnding outcome);
int GetLeaguePointsReward(const Match& match, MatchEnding outcome);
/// With the booster that the player has now.
int WithLeagueBooster(int points);

bool IsDuelJourneyMatch(const Match& match);
/// The journey for which it was played.
std::int64_t JourneyOf(const Match& match);
/// Of a mode that keeps its own match on the device, such as the daily puzzle with a theme.
bool IsOfMode(const Match& match);
/// What the planner of ads knows such a match by; empty where a match has no rhythm of its own.
std::string InterstitialModeOf(const Match& match);

// --- How achievements name it.
std::string TypeForAchievements(const Match& match);
std::string OpponentForAchievements(const Match& match, std::int64_t opponentId);

/// None while somebody is missing in it.
std::optional<MatchResult> ResultOf(const Match& match, const game::QuibbletGameState& state);

/// Into the player's record, once for each match, however often and by whom it is asked for. What achievements hear of
/// it follows. Answers the same result, or what the mode of the match has made of it.
platform::Errand<MatchResult> RecordMatchComplete(MatchResult result);
/// Several duels that he has seen, in one save with what else follows from them.
platform::Errand<void> RecordMatches(std::vector<MatchResult> results, std::vector<game::PlayerCommand> more);

/// Whether the player has yet to look at how it ended.
bool IsResultUnopened(const Match& match);

} // namespace client
