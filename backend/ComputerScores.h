#pragma once

#include "backend/Standings.h"

namespace backend {

/// A contest in which computer players take part where people are missing. Their scores follow from the contest, the
/// player and the time alone: nothing is stored, and everybody sees the same at any moment.
struct Contest {
    std::string name;
    Id starts = 0, ends = 0;
    Id typicalScore = 0; ///< what an average player has at the end; 0: no computer players
    /// What one game brings, where points come in large portions. 0: they come turn by turn.
    Id pointsOfGame = 0;
};

/// Between 0 and 1, always the same for the same text.
double Chance(std::string_view text);

Id ComputerScore(const Contest& contest, Id computer, Id now);
/// Fills the places that people leave free. Equal scores: people first, then the lower id.
std::vector<Standings::Entry> RankWithComputers(const Contest& contest, std::vector<Standings::Entry> people,
                                                std::size_t places, Id now);

} // namespace backend
