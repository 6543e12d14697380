#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

// Statistics of the player's matches: by difficulty, by opponent, and over all time.

/// The name and the value of the score by which new players are matched.
constexpr const char* DefaultMatchMakingScore = "DefaultMatchmaking";
constexpr int DefaultMatchmakingScoreValue = 1200;
std::map<std::string, int> GetDefaultMatchmakingScores();

void IncGamesWon(PlayerStatistics& stats);
void IncGamesLost(PlayerStatistics& stats);
/// Returns the statistics by name, as other players' clients read them.
boost::json::object GetSerializedStats(const PlayerStatistics& stats);

/// Returns the statistics of "Easy", "Medium" and "Hard"; empty ones if nothing was played.
boost::json::object GetMatchStatsMetadata(const Player& player);
/// Returns the sum of one statistic over the three difficulties.
int GetStatsSummedValue(const Player& player, const std::string& name);
/// Returns a total of the player's history: "BonusWords" or "AdsSeen".
int GetHistoryValue(const Player& player, const std::string& name);
/// Returns the longest current win streak of all difficulties.
int GetMaxWinStreak(const Player& player);
int GetTotalMatchesCompleted(const Player& player);
/// Returns the number of matches started, the current one included. It decides how new the player is:
/// `CountStartedMatches(player) <= Newcomer::NoOffers`. An experiment may use its own limit.
int CountStartedMatches(const Player& player);
/// Limits for new players, as a number of matches started.
namespace Newcomer {
constexpr int NoAdsOrPowerUps = 1; // no ads between turns, no power-ups
constexpr int NoOtherFeatures = 2; // other features do not count turns yet
constexpr int NoOffers = 3;        // no offers of the shop
constexpr int FirstBoards = 4;     // hand-picked boards, and the tutorial
constexpr int EasyBoards = 12;     // boards are partly filled
} // namespace Newcomer
/// Returns the average of the latest days, rounded; today's turns if there are no others.
int GetAverageDailyTurns(const Player& player);
bool HasCompletedTutorial(const Player& player);

/// Returns none for an opponent whom the player has not met.
std::optional<VersusStats> GetVersusStats(const Player& player, std::int64_t opponentId);
void UpdateVersusStats(Player& player, std::int64_t opponentId, const MatchCompletionPerformance& mine,
                       const MatchCompletionPerformance& theirs);
void UpdateVersusStatsWithPerformance(PlayerStatistics& stats, const MatchCompletionPerformance& performance);

/// Remembers an opponent; keeps the latest 500.
void PlayedMatchFriend(Player& player, std::int64_t playerId, Time now);
/// Whether the player has met `playerId` in a match, or follows them on the friends list.
bool IsFriend(const Player& player, std::int64_t playerId);

} // namespace game
