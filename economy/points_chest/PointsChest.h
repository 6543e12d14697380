#pragma once

#include "state/Commands.h"

namespace game {

// The points chest opens after a number of turns. The more correct letters the player has placed in these turns, the
// more rewards the player may pick.

/// Returns the entity template id of the chest for the player's experiment variant.
int PointsChestEtid(const LivePlayer& player);
/// Returns the chest's state; a new chest if the player has none yet.
PointsChestState GetPointsChest(const LivePlayer& player);

/// Whether the chest is unlocked. A locked chest does not count letters yet.
bool IsChestUnlocked(const PointsChestState& chest);
/// Whether the player can pick rewards now. Until all of them are picked, turns do not count towards the next chest.
bool CanOpenChest(const PointsChestState& chest);
/// Returns the index of the highest tier reached with these points; -1 for none. Ignores tiers without rewards.
int ReachedTier(const PointsChestComponent& content, int points);
/// Returns the index of the first tier that these points do not reach. If they reach all tiers, returns the index of
/// the highest one.
int NextTier(const PointsChestComponent& content, int points);

/// Creates a command that counts one turn with `amount` correct letters.
PlayerCommand CreatePointsChestIncPointsCommand(int amount);
/// Creates a command that picks a card and grants its reward. The command's result contains the reward; it is empty if
/// the player may not pick this card.
PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex);
void AddPointsChestCommands(CommandTable& commands);

} // namespace game
