#pragma once

#include "backend/MatchRecord.h"

namespace backend {

/// What a player's client has to know of somebody who plays matches.
json::object DescribeParticipant(const Call& call, Id player);
Answer OwnParticipant(const Call& call, Id);

/// How many he may play at once.
Id MatchLimit(Database& data, Id player);

/// Of those who have asked him for a match days ago. His game would decline one after the other, before it starts.
void DeclineOldChallenges(const Call& call);
/// He will not come back: whoever plays with him has won, if both have played.
void GiveUpAllMatches(const Call& call);

bool HasBlocked(Database& data, Id player, Id other);
/// Whether one of them has blocked the other.
bool AreBlocked(Database& data, Id one, Id other);
/// The bots take turns. None when the player has blocked them all.
Id NextBot(const Call& call);

/// What each possible end of the match does to both players' ratings.
json::object DescribeStakes(Database& data, const MatchRecord& match);
/// The winner is 0 for a draw.
void SettleRatings(Database& data, const MatchRecord& match, Id winner);

} // namespace backend
