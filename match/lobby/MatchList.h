#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// The player's matches as the lobby lists them.
struct MatchList {
    std::vector<Match> myTurn;    ///< the player's turn; also finished matches whose result the player has not seen
    std::vector<Match> waiting;   ///< waiting for the opponent's move
    std::vector<Match> completed; ///< finished practice matches, and online matches that ended within the last week
};

/// Sorts the matches into the sections of the match list, and leaves out those that it does not show. `eventId` is the
/// running wacky event, or 0 for none; `now` is in Unix seconds.
MatchList ListMatches(std::vector<Match> matches, const std::set<std::string>& seenMatchIds, std::int64_t eventId,
                      std::int64_t now);

/// Whether the opponent ended an online match with the last turn within the last day, and the player has not seen the
/// result. False if a player has conceded.
bool IsUnseenResult(const Match& match, bool isSeen, std::int64_t now);
/// Whether the match is a challenge that the player has not opened yet.
bool WasChallenged(const Match& match);
/// Describes the last turn in one line, or how the match ended if a player conceded. Empty before the first turn.
std::string DescribeLastMove(const Match& match);

} // namespace client
