#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// The player's matches as the lobby lists them.
struct MatchList {
    std::vector<Match> myTurn;    ///< and what has ended without him seeing it
    std::vector<Match> waiting;   ///< for somebody else
    std::vector<Match> completed; ///< of the last week
};

/// Sorts them: quick matches first, then what was played last. `seen` are finished matches whose end he knows; `event`
/// the one that runs now, for those played in one. The time is in Unix seconds.
MatchList ListMatches(std::vector<Match> matches, const std::set<std::string>& seen, std::int64_t event,
                      std::int64_t now);

/// It was played to its end today, and the player has yet to look at the result: that is among his turns.
bool IsNews(const Match& match, bool isSeen, std::int64_t now);
/// Somebody asks for a match, and the player has not looked at it yet.
bool WasChallenged(const Match& match);
/// What happened last, in one line. How it ended, for one that is over.
std::string DescribeLastMove(const Match& match);

} // namespace client
