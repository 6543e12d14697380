#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// Whether the opponent has invited the player to this duel and is still waiting for an answer. The invitation expires
/// within minutes.
bool IsOpponentWaitingInDuel(const Match& match);

/// Whether the opponent has opened the board of this duel. If the player has invited the opponent, returns false until
/// the opponent joins.
bool HasOpponentJoinedDuel(const Match& match);

/// Whether the match was cancelled because the invited player declined or never came.
bool HasInvitationFailed(const Match& match);

/// Whether the opponent began this match as a rematch, and the player has not opened it yet.
bool IsRematchByOpponent(const Match& match);
/// Finds the opponent's rematch of this match that the player has not opened yet; null if there is none.
const Match* FindRematchByOpponent(const Match& played);

} // namespace client
