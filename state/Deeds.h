#pragma once

#include "state/Commands.h"

namespace game {

// Where the player has done something on two devices, he is asked which game goes on. What the game notes by itself
// while he only looks around must not lead to that: whoever registers such a command says so beside it.

/// It runs by itself: notes what he has seen, or what has begun meanwhile.
template <class Payload> void RunsByItself();
/// His doing, though it only counts (`CommandMark::Counted`, which usually is not): a letter that the end of its puzzle
/// holds once more.
template <class Payload> void IsHisDoing();

bool IsDeed(const PlayerCommand& command, CommandMark mark);

// ---

std::map<int, bool>& KnownDeeds(); // by kind of command

template <class Payload> void RunsByItself() { KnownDeeds()[CaseOf<PlayerCommand, Payload>().number()] = false; }
template <class Payload> void IsHisDoing() { KnownDeeds()[CaseOf<PlayerCommand, Payload>().number()] = true; }

} // namespace game
