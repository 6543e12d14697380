#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

// What the player has done in matches: by difficulty, against each opponent, and over his lifetime.

/// The score by which new players are matched.
constexpr const char* DefaultMatchMakingScore = "DefaultMatchmaking";
constexpr int DefaultMatchmakingScoreValue = 1200;
std::map<std::string, int> GetDefaultMatchmakingScores();

void IncGamesWon(PlayerStatistics& stats);
void IncGamesLost(PlayerStatistics& stats);
/// Numbers by name, as other players' games read them.
boost::json::object GetSerializedStats(const PlayerStatistics& stats);

/// Of "Easy", "Medium" and "Hard"; empty where nothing was played.
boost::json::object GetMatchStatsMetadata(const Player& player);
/// One of these numbers, over the three difficulties.
int GetStatsSummedValue(const Player& player, const std::string& name);
/// "BonusWords" or "AdsSeen".
int GetHistoryValue(const Player& player, const std::string& name);
/// The longest of the streaks that still run, over all difficulties.
int GetMaxWinStreak(const Player& player);
int GetTotalMatchesCompleted(const Player& player);
/// How many matches the player has begun, the one on the board among them. How new he is follows from that alone:
/// `MatchesBegun(player) <= Newcomer::NoOffers`. An experiment may have a number of its own.
int MatchesBegun(const Player& player);
/// His first so many matches.
namespace Newcomer {
constexpr int OnlyLetters = 1; // no ads between turns, no power-ups
constexpr int NothingElse = 2; // his turns count in no other feature
constexpr int NoOffers = 3;    // he gets to know the game before its shop
constexpr int FirstBoards = 4; // chosen for him, and he is in the tutorial
constexpr int EasyBoards = 12; // partly filled
} // namespace Newcomer
/// Of the latest days, rounded; today's while there is no other.
int GetAverageDailyTurns(const Player& player);
bool HasCompletedTutorial(const Player& player);

/// None for somebody whom the player has not met.
std::optional<VersusStats> GetVersusStats(const Player& player, std::int64_t opponentId);
void UpdateVersusStats(Player& player, std::int64_t opponentId, const MatchCompletionPerformance& mine,
                       const MatchCompletionPerformance& theirs);
void UpdateVersusStatsWithPerformance(PlayerStatistics& stats, const MatchCompletionPerformance& performance);

/// Remembers the latest 500 people whom the player has met in matches.
void PlayedMatchFriend(Player& player, std::int64_t playerId, Time now);
/// Met in a match, or on the friends list.
bool IsFriend(const Player& player, std::int64_t playerId);

} // namespace game
