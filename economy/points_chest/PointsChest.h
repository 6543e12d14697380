#pragma once

#include "state/Commands.h"

namespace game {

// The points chest counts the correct letters in the player's turns of classic matches. After a certain number of
// turns, the player can open it. The more letters it has counted, the more rewards the player may pick. Then the chest
// counts nothing for a few turns.

/// Returns the entity template id of the chest for the player's experiment variant.
int PointsChestEtid(const LivePlayer& player);
/// Returns the chest's state; a new chest if the player has none yet.
PointsChestState GetPointsChest(const LivePlayer& player);

/// Whether the chest counts letters now. False during the cooldown, in which each turn only brings the next chest
/// closer.
bool IsChestUnlocked(const PointsChestState& chest);
/// Whether the player can pick rewards now. Until all of them are picked, turns do not count towards the next chest.
bool CanOpenChest(const PointsChestState& chest);
/// Returns the index of the highest tier reached with these points; -1 for none.
int ReachedTier(const PointsChestComponent& content, int points);
/// Returns the index of the first tier that these points do not reach. If they reach all tiers, returns the index of
/// the highest one.
int NextTier(const PointsChestComponent& content, int points);

/// Counts one turn with `amount` correct letters.
PlayerCommand CreatePointsChestIncPointsCommand(int amount);
/// Turns over one of the chest's cards. The command's result contains the card's reward. It contains none if this card
/// was already turned over, or if the player may not pick any more.
PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex);
void AddPointsChestCommands(CommandTable& commands);

} // namespace game
