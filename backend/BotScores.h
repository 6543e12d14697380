#pragma once

#include "backend/Standings.h"

namespace backend {

/// A contest in which bots fill free places. Their scores depend only on the contest, the bot and the time: nothing is
/// stored, and all clients see the same scores.
struct Contest {
    std::string name;
    Int starts = 0, ends = 0;
    Int typicalScore = 0; ///< points of an average player at the end; 0 for a contest without bots
    /// Points that one game brings; 0 if players get points for each turn.
    Int pointsPerGame = 0;
};

/// Returns a pseudo-random number from 0 to 1 that depends only on the text.
double PseudoRandom(std::string_view text);

Int BotScore(const Contest& contest, Id bot, Int now);
/// Fills free places with bots, and sorts the entries by score. If scores are equal, people come before bots, and lower
/// ids before higher ones.
std::vector<Standings::Entry> RankWithBots(const Contest& contest, std::vector<Standings::Entry> people,
                                           std::size_t minEntries, Int now);

} // namespace backend
