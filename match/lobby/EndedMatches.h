#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// Matches that ended while the player was away, and their effect on the player's streaks.
struct EndedMatches {
    struct DifficultyResults {
        std::string Difficulty;
        std::vector<Match> Won, Lost;
        int Streak = 0;         // win streak after the matches in `Won`; the matches in `Lost` would end it
        int KeepStreakCost = 0; // price for keeping the streak, in coins
    };
    std::vector<DifficultyResults> difficulties; // small boards first

    /// Returns the results for one difficulty; null if no match had this difficulty.
    const DifficultyResults* Find(const std::string& difficulty) const;
    int TotalCost() const;
    /// Returns the player's win streak after these matches, by difficulty. A lost match ends the streak, unless the
    /// player pays to keep it (`keepsLostStreaks`).
    std::map<std::string, int> NewStreaks(bool keepsLostStreaks) const;
    std::vector<std::string> MatchIds() const;
};

/// Finds ended online matches whose result the player has not seen, and whose last move is at least two days old.
/// Ignores cancelled matches, and those that ended before both players had moved.
std::vector<Match> FindUnseenMatches(const std::map<std::string, Match>& matches,
                                     const std::set<std::string>& seenMatchIds, std::int64_t now);
EndedMatches SummarizeEndedMatches(std::vector<Match> matches,
                                   const std::function<int(const std::string& difficulty)>& currentStreak,
                                   const std::function<int(int streak)>& costToKeep);

} // namespace client
