#pragma once

#include "backend/MatchRecord.h"

namespace backend {

/// Describes a player for matchmaking, in JSON. Only the player's own client also gets private lists, such as the
/// blocked players.
json::object DescribeParticipant(const Call& call, Id player);
Answer OwnParticipant(const Call& call, Id);

/// Returns the maximum number of matches that the player may have open.
Int MatchLimit(Database& data, Id player);

/// Declines challenges that the caller has not answered for days. The client would otherwise decline them one by one
/// when it starts.
void DeclineOldChallenges(const Call& call);
/// Concedes all unfinished matches of the caller, whose account is being deleted. Matches with fewer than two turns end
/// without a winner. In all other matches, the opponent wins.
void ConcedeAllMatches(const Call& call);

bool HasBlocked(Database& data, Id player, Id other);
/// Whether one of the two players has blocked the other.
bool AreBlocked(Database& data, Id one, Id other);
/// Chooses a bot as the caller's next opponent. Prefers bots that the caller has not played against for a long time.
Id NextBot(const Call& call);

/// Describes in JSON how each possible result would change both players' ratings.
json::object DescribeRatingStakes(Database& data, const MatchRecord& match);
/// Changes the ratings after a match. `winner` is 0 for a draw.
void SettleRatings(Database& data, MatchRecord& match, Id winner);

void AddParticipantActions(Actions& actions);

} // namespace backend
