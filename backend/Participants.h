#pragma once

#include "backend/MatchRecord.h"

namespace backend {

/// The player's own client also gets private lists, such as the blocked players.
json::object DescribeParticipant(const Call& call, Id player);
Answer OwnParticipant(const Call& call, Id);

/// Returns the maximum number of matches that the player may have open.
Int MatchLimit(Database& data, Id player);

/// Declines challenges that the caller has not answered for days. The client would otherwise decline them one by one
/// when it starts.
void DeclineOldChallenges(const Call& call);
/// Concedes all matches of a player who leaves for good. The opponents win if both have played.
void ConcedeAllMatches(const Call& call);

bool HasBlocked(Database& data, Id player, Id other);
/// Whether one of the two players has blocked the other.
bool AreBlocked(Database& data, Id one, Id other);
/// Prefers bots that the caller has not played against for a long time.
Id NextBot(const Call& call);

/// Describes in JSON how each possible result would change both players' ratings.
json::object DescribeRatingStakes(Database& data, const MatchRecord& match);
/// Changes the ratings after a match. `winner` is 0 for a draw.
void SettleRatings(Database& data, MatchRecord& match, Id winner);

void AddParticipantActions(Actions& actions);

} // namespace backend
