#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// The opponent has asked the player for this match, sits at the board and waits: it ends within minutes unless he
/// comes.
bool IsAwaited(const Match& match);

/// Whether the other side of a live match is at the board as well. Who was asked for it has to come first.
bool IsOpponentThere(const Match& match);

/// Who was asked for it never came to the board: he has said no, or had no time.
bool HasStayedAway(const Match& match);

/// He has begun it after another one, and the player has not looked at it yet.
bool IsHisRematch(const Match& match);
/// The match in which the opponent wants to play this one once more, and has not met the player yet; null for none.
const Match* FindHisRematch(const Match& played);

} // namespace client
