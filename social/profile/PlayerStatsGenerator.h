#pragma once

#include "match/records/CompletedMatches.h"
#include "services/social/PlayerProfile.h"
#include "state/BoardSizes.h"

namespace client {

/// The statistics of a player in matches of one difficulty.
struct PlayerStatsByDifficulty {
    bool HasStats = false; // if false, the rest is empty
    float WinRate = 0, PerfectRoundRate = 0;
    int PerfectRounds = 0, GamesPlayed = 0, GamesWon = 0, TotalPoints = 0, TotalLetters = 0, TotalBonusSquares = 0;
    int HighScore = 0, TotalWordsCompleted = 0, AverageScore = 0, AverageScorePerTurn = 0, BestTurn = 0;
    game::FinishedMatchTotals Finished; // play in finished matches, for averages
    int TurnsSubmitted = 0, CurWinStreak = 0, PrevWinStreak = 0, MaxWinStreak = 0;
};

struct PlayerStats {
    PlayerProfile SourceProfile;
    std::optional<game::VersusStats> VersusStats; // of matches against the current player
    int Elo = 0;
    platform::Time JoinDate;
    std::map<std::string, PlayerStatsByDifficulty> PerDifficultyStats; // "Easy", "Medium" and "Hard"
};

/// Formats with one decimal, "3.0", and the decimal separator of the region.
std::string FormatTenths(float value);

/// Statistics of players. Those of bots are generated from the bot's id and the player's own statistics, so they are
/// the same each time.
namespace PlayerStatsGenerator {

constexpr std::array Difficulties = game::BoardSizes;

/// Returns none if the profile has no statistics.
std::optional<PlayerStats> LoadStats(const PlayerProfile& profile);
/// Returns the current win streak at this difficulty; 0 if unknown, or for null.
int WinStreakOf(const PlayerProfile* profile, const std::string& difficulty);

// --- Pseudo-random numbers for a bot, from the ids of the bot and the player, and a factor.
int Roll(std::int64_t botId, int range, int factor);
/// Returns a number between -range / 2 and range / 2.
int RollSpread(std::int64_t botId, int range, int factor);
int RollRange(std::int64_t botId, int min, int max, int factor);

} // namespace PlayerStatsGenerator
} // namespace client
