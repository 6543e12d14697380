#pragma once

#include "match/records/CompletedMatches.h"
#include "services/social/PlayerProfile.h"

namespace client {

/// What somebody has done in matches of one difficulty.
struct PlayerStatsByDifficulty {
    bool HasStats = false; // without, nothing else is said
    float WinRate = 0, PerfectRoundRate = 0;
    int PerfectRounds = 0, GamesPlayed = 0, GamesWon = 0, TotalPoints = 0, TotalLetters = 0, TotalBonusSquares = 0;
    int HighScore = 0, TotalWordsCompleted = 0, AverageScore = 0, AverageScorePerTurn = 0, BestTurn = 0;
    game::FinishedPlay Finished; // for averages
    int TurnsSubmitted = 0, CurWinStreak = 0, PrevWinStreak = 0, MaxWinStreak = 0;
};

struct PlayerStats {
    PlayerProfile SourceProfile;
    std::optional<game::VersusStats> VersusStats; // what the player and he have played against each other
    int Elo = 0;
    platform::Time JoinDate;
    std::map<std::string, PlayerStatsByDifficulty> PerDifficultyStats; // "Easy", "Medium" and "Hard"
};

/// An average: "3.0" beside "2.5", with the region's own point.
std::string FormatTenths(float value);

/// How well a player plays, wherever the game shows it. The service's computers have played nothing: their numbers
/// follow from who they are and from those of the player, and are the same each time.
namespace PlayerStatsGenerator {

constexpr std::array Difficulties{"Easy", "Medium", "Hard"};

/// None for somebody of whom nothing is known.
std::optional<PlayerStats> LoadStats(const PlayerProfile& profile);
/// How many matches of that size he has won in a row; 0 where nobody knows, or for null.
int WinStreakOf(const PlayerProfile* profile, const std::string& difficulty);

// --- A computer's dice: a number for the two players and a factor.
int Roll(std::int64_t botId, int range, int factor);
/// On both sides of 0.
int RollSpread(std::int64_t botId, int range, int factor);
int RollRange(std::int64_t botId, int min, int max, int factor);

} // namespace PlayerStatsGenerator
} // namespace client
