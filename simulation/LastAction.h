#pragma once

#include "platform/core/Time.h"

namespace game {

// Detects whether two saves of a player have diverged. Each save records the ids of the player's actions, the latest
// first. Two saves with the same latest action are equal. Earlier ids are kept, since one of them may be the latest on
// another device. Opening or closing the game does not count as an action. If the player abandons a save for another
// one, the actions of the abandoned save are recorded as well.

/// Records the command as the player's last action.
void RecordAction(Player& player, const PlayerCommand& command);
/// Records the progress of an earlier state of this save, which another device may have.
void RecordSharedProgress(Player& player, const std::string& progress);
/// Records that the player has chosen one of two saves, so that other devices do not ask again.
void RecordChoice(Player& chosen, const Player& abandoned);
/// Returns when the last action happened.
Time LastActionTime(const Player& player);
/// Returns the kind of the last action: "match", "puzzle", "word", "letters", "jumble", "journey", "shop"; empty if
/// unknown.
std::string LastActionKind(const Player& player);
/// Whether the later save contains all actions of the earlier one.
bool ContainsActionsOf(const Player& later, const Player& earlier);
/// Whether the player chose the first save over the second, and the second has no newer action.
bool WasChosenOver(const Player& chosen, const Player& abandoned);
/// Whether the save here has actions that the one elsewhere lacks.
bool LacksActionsOf(const Player& elsewhere, const Player& here);

/// Returns the progress in one line, which changes with each action of the player.
std::string ProgressOf(const Player& player);
/// Whether this progress comes from an older version, which compared figures instead of actions.
bool IsLegacyProgress(const std::string& progress);

} // namespace game
