#pragma once

#include "platform/core/Time.h"

namespace game {

// Detects whether two saves of a player have diverged.

/// Records the command as the player's latest action.
void RecordAction(Player& player, const PlayerCommand& command);
/// Records that `player` continues an earlier save. `progress` is the result of ProgressOf for that save.
void RecordSharedProgress(Player& player, const std::string& progress);
/// Records that the player has chosen one of two diverged saves, so that other devices do not ask the same question.
void RecordChoice(Player& chosen, const Player& abandoned);
/// Returns the time of the player's latest action. If no action is recorded, returns the time of the last save.
Time LastActionTime(const Player& player);
/// Returns the type of the player's latest action: "match", "puzzle", "word", "letters", "jumble", "journey" or "shop".
/// Ignores actions of other types. Empty if there is no such action.
std::string LastActionKind(const Player& player);
/// Whether `later` contains the latest action of the save `earlier`, and at least as many turns. Returns false if
/// `earlier` records no action, or if the player has abandoned `earlier` for `later`.
bool ContainsActionsOf(const Player& later, const Player& earlier);
/// Whether the player has chosen the first save and abandoned the second. Returns false if the abandoned save has been
/// continued since then.
bool WasChosenOver(const Player& chosen, const Player& abandoned);
/// Whether `other` lacks actions that `save` contains. Both are saves of the same player. Returns false if this is
/// uncertain, since a save lists only its latest actions.
bool LacksActionsOf(const Player& other, const Player& save);

/// Returns a text that identifies the player's progress. It changes with each action of the player.
std::string ProgressOf(const Player& player);
/// Whether the text describes the progress by numbers, such as the number of turns, instead of the latest action.
/// ProgressOf returns such a text for saves without recorded actions, such as those of older versions.
bool IsLegacyProgress(const std::string& progress);

} // namespace game
