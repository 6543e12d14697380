#pragma once

#include "state/Commands.h"

#include <functional>

namespace game {

// If the player has played on two devices, the game asks which save to continue. Commands that the game enqueues by
// itself must not cause that question. So features mark these commands as automatic when they register them.

/// Marks a type of command that the game enqueues by itself, for example to record what the player has seen.
template <class Payload> void MarkAutomatic();
/// Marks a type of command as automatic. Commands for which `isPlayersDecision` returns true still count as the
/// player's own action.
template <class Payload> void MarkAutomaticUnless(bool (*isPlayersDecision)(const Payload&));
/// Marks a type of command as the player's own action. Necessary only if its save policy is `SavePolicy::Deferred`,
/// since such commands count as automatic by default.
template <class Payload> void MarkPlayerAction();

bool IsPlayerAction(const PlayerCommand& command, SavePolicy savePolicy);

// --- Implementation

/// Returns the functions that features have registered to decide whether a command is the player's own action. The key
/// is the field number of the command's type in PlayerCommand.
std::map<int, std::function<bool(const PlayerCommand&)>>& ActionRules();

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
