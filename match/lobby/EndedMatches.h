#pragma once

#include "services/social/matches/Match.h"

namespace client {

constexpr std::array BoardSizes{"Easy", "Medium", "Hard"};

/// Matches that ended while the player was away, and what they do to his streaks.
struct EndedMatches {
    struct OfDifficulty {
        std::string Difficulty;
        std::vector<Match> Won, Lost;
        int Streak = 0; // with what was won, before what was lost
        int Cost = 0;   // in coins, to keep it
    };
    std::vector<OfDifficulty> difficulties; // small boards first

    /// Null when none was on boards of that size.
    const OfDifficulty* Find(const std::string& difficulty) const;
    int TotalCost() const;
    /// By difficulty, as they are afterwards.
    std::map<std::string, int> NewStreaks(bool areKept) const;
    std::vector<std::string> MatchIds() const;
};

/// Matches that ended more than two days ago and that he has not heard of.
std::vector<Match> FindUnseenMatches(const std::map<std::string, Match>& matches, const std::set<std::string>& seen,
                                     std::int64_t now);
EndedMatches SumUp(std::vector<Match> matches, const std::function<int(const std::string& difficulty)>& currentStreak,
                   const std::function<int(int streak)>& costToKeep);

} // namespace client
