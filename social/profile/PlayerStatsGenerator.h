#pragma once

#include "match/records/CompletedMatches.h"
#include "services/social/PlayerProfile.h"
#include "state/BoardSizes.h"

namespace client {

/// The statistics of a player in matches of one difficulty, which also determines the size of the board.
struct PlayerStatsByDifficulty {
    bool HasStats = false; // if false, all other fields are empty
    float WinRate = 0, PerfectRoundRate = 0;
    int PerfectRounds = 0, GamesPlayed = 0, GamesWon = 0, TotalPoints = 0, TotalLetters = 0, TotalBonusSquares = 0;
    int HighScore = 0, TotalWordsCompleted = 0, AverageScore = 0, AverageScorePerTurn = 0, BestTurn = 0;
    /// Totals over finished matches. For other players, these are unknown, so unfinished matches are included.
    game::FinishedMatchTotals Finished;
    int TurnsSubmitted = 0, CurWinStreak = 0, PrevWinStreak = 0, MaxWinStreak = 0;
};

struct PlayerStats {
    PlayerProfile SourceProfile;
    std::optional<game::VersusStats> VersusStats; // statistics of the matches against the current player
    int Elo = 0;
    platform::Time JoinDate;
    std::map<std::string, PlayerStatsByDifficulty> PerDifficultyStats; // the keys are "Easy", "Medium" and "Hard"
};

/// Formats a number with one decimal, such as "3.0", and with the decimal separator of the player's region.
std::string FormatTenths(float value);

namespace PlayerStatsGenerator {

constexpr std::array Difficulties = game::BoardSizes;

/// Returns the statistics of a player or bot; empty if the profile has none.
std::optional<PlayerStats> LoadStats(const PlayerProfile& profile);
/// Returns the current win streak at this difficulty; 0 if it is unknown or if `profile` is null.
int GetWinStreak(const PlayerProfile* profile, const std::string& difficulty);

// --- Pseudo-random numbers for a bot. The same bot, player and `factor` always give the same number.
int Roll(std::int64_t botId, int range, int factor);
/// Returns a number between -range / 2 and range / 2.
int RollSpread(std::int64_t botId, int range, int factor);
int RollRange(std::int64_t botId, int min, int max, int factor);

} // namespace PlayerStatsGenerator
} // namespace client
