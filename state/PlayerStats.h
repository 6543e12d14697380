#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

// Statistics of the player's matches: by difficulty, by opponent, and over all time.

/// The name of the matchmaking score, and its initial value for new players.
constexpr const char* DefaultMatchMakingScore = "DefaultMatchmaking";
constexpr int DefaultMatchmakingScoreValue = 1200;
std::map<std::string, int> GetDefaultMatchmakingScores();

void IncGamesWon(PlayerStatistics& stats);
void IncGamesLost(PlayerStatistics& stats);
/// Returns the statistics as JSON, with the names that other players' clients expect.
boost::json::object GetSerializedStats(const PlayerStatistics& stats);

/// Returns the statistics for each of the difficulties "Easy", "Medium" and "Hard", also for those that were never
/// played.
boost::json::object GetMatchStatsMetadata(const Player& player);
/// Returns the sum of one statistic over the three difficulties.
int GetStatsSummedValue(const Player& player, const std::string& name);
/// Returns a total over the player's whole history. `name` is "BonusWords" or "AdsSeen".
int GetHistoryValue(const Player& player, const std::string& name);
/// Returns the longest of the current win streaks. Each difficulty has its own streak.
int GetMaxWinStreak(const Player& player);
int GetTotalMatchesCompleted(const Player& player);
/// Returns the number of matches that the player has started, including the current one.
int CountStartedMatches(const Player& player);
/// Restrictions for new players. Each applies up to and including this number of started matches.
namespace Newcomer {
constexpr int MatchesWithoutAdsOrPowerUps = 1; // no ads between turns, no power-ups
constexpr int MatchesWithoutOtherFeatures = 2; // turns do not count for events and other features yet
constexpr int MatchesWithoutOffers = 3;        // no special offers are shown
// Up to this number of matches, the boards may be hand-picked. From the next match on, the tutorial counts as
// completed.
constexpr int MatchesOnFirstBoards = 4;
constexpr int MatchesOnPrefilledBoards = 12; // boards may be partly filled at the start
} // namespace Newcomer
/// Returns the player's average number of turns per day, rounded. Counts the last 30 days on which the player started
/// the game, without today. If there are none, returns the number of today's turns.
int GetAverageDailyTurns(const Player& player);
bool HasCompletedTutorial(const Player& player);

/// Returns the statistics of matches against an opponent. Returns none if the player has never met the opponent.
std::optional<VersusStats> GetVersusStats(const Player& player, std::int64_t opponentId);
void UpdateVersusStats(Player& player, std::int64_t opponentId, const MatchCompletionPerformance& mine,
                       const MatchCompletionPerformance& theirs);
void UpdateVersusStatsWithPerformance(PlayerStatistics& stats, const MatchCompletionPerformance& performance);

/// Records that the player has met an opponent. Keeps the latest 500 opponents.
void PlayedMatchFriend(Player& player, std::int64_t playerId, Time now);
/// Whether the player has met `playerId` in a match, or follows them on the friends list.
bool IsFriend(const Player& player, std::int64_t playerId);

} // namespace game
