#pragma once

#include "state/Commands.h"

#include <functional>

namespace game {

// Where the player has done something on two devices, he is asked which game goes on. What the game notes by itself
// while he only looks around must not lead to that: whoever registers such a command says so beside it.

/// It runs by itself: notes what he has seen, or what has begun meanwhile.
template <class Payload> void RunsByItself();
/// The same, but it is his doing where `isHis` says so: a start for which he has paid.
template <class Payload> void RunsByItselfUnless(bool (*isHis)(const Payload&));
/// His doing, though it only counts (`CommandMark::Counted`, which usually is not): a letter that the end of its puzzle
/// holds once more.
template <class Payload> void IsHisDoing();

bool IsDeed(const PlayerCommand& command, CommandMark mark);

// ---

std::map<int, std::function<bool(const PlayerCommand&)>>& KnownDeeds(); // by kind of command

template <class Payload> void RunsByItselfUnless(bool (*isHis)(const Payload&)) {
    KnownDeeds()[CaseOf<PlayerCommand, Payload>().number()] = [isHis](const PlayerCommand& command) {
        return isHis(PayloadOf<Payload>(command));
    };
}
template <class Payload> void RunsByItself() {
    RunsByItselfUnless<Payload>([](const Payload&) { return false; });
}
template <class Payload> void IsHisDoing() {
    RunsByItselfUnless<Payload>([](const Payload&) { return true; });
}

} // namespace game
