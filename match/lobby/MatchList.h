#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// The player's matches as the lobby lists them.
struct MatchList {
    std::vector<Match> myTurn;    ///< the player's turn; also finished matches whose result the player has not seen
    std::vector<Match> waiting;   ///< waiting for the opponent's move
    std::vector<Match> completed; ///< finished practice matches, and online matches that ended within the last week
};

/// Sorts the matches into sections. Leaves out those that the lobby does not show, such as matches of past events.
/// Order of unfinished matches:
/// 1. duels with a waiting opponent
/// 2. fast matches
/// 3. other online matches
/// 4. practice matches
/// Within each of these groups, matches with more than one turn come first, then those with the latest move.
/// `seenMatchIds` contains the finished matches whose result the player has seen. `eventId` is the wacky event that is
/// running; 0 for none. `now` is in Unix seconds.
MatchList ListMatches(std::vector<Match> matches, const std::set<std::string>& seenMatchIds, std::int64_t eventId,
                      std::int64_t now);

/// Whether an online match was played to its end within the last day and the player has not seen the result. Such a
/// match is listed among the player's turns.
bool IsUnseenResult(const Match& match, bool isSeen, std::int64_t now);
/// Whether the match is a challenge that the player has not opened yet.
bool WasChallenged(const Match& match);
/// Describes the last turn in one line, or how the match ended if a player conceded. Empty before the first turn.
std::string DescribeLastMove(const Match& match);

} // namespace client
