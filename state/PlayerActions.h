#pragma once

#include "state/Commands.h"

#include <functional>

namespace game {

// If the player has played on two devices, the game asks which save to continue. Commands that the game issues by
// itself must not cause that question, so a feature marks them where it registers them.

/// Marks a command that the game issues by itself, for instance to record what the player has seen.
template <class Payload> void MarkAutomatic();
/// Marks a command that the game issues by itself unless `isPlayersDecision` returns true, for instance because the
/// player has paid for it.
template <class Payload> void MarkAutomaticUnless(bool (*isPlayersDecision)(const Payload&));
/// Marks a `SavePolicy::Deferred` command as the player's own action, which it is not by default.
template <class Payload> void MarkPlayerAction();

bool IsPlayerAction(const PlayerCommand& command, SavePolicy savePolicy);

// --- Implementation

std::map<int, std::function<bool(const PlayerCommand&)>>& ActionRules(); // by kind of command

template <class Payload> void MarkAutomaticUnless(bool (*isPlayersDecision)(const Payload&)) {
    ActionRules()[CaseOf<PlayerCommand, Payload>().number()] = [isPlayersDecision](const PlayerCommand& command) {
        return isPlayersDecision(PayloadOf<Payload>(command));
    };
}
template <class Payload> void MarkAutomatic() {
    MarkAutomaticUnless<Payload>([](const Payload&) { return false; });
}
template <class Payload> void MarkPlayerAction() {
    MarkAutomaticUnless<Payload>([](const Payload&) { return true; });
}

} // namespace game
