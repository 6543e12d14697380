#pragma once

#include "state/Commands.h"

namespace game {

// The points chest counts the correct letters in the player's turns of classic matches. After a number of turns it can
// be opened. The more letters it has counted, the more rewards the player may pick. Then a cooldown of some turns
// starts.

/// Returns the entity template id of the chest for the player's experiment variant.
int PointsChestEtid(const LivePlayer& player);
/// Returns the chest's state; a new chest if the player has none yet.
PointsChestState GetPointsChest(const LivePlayer& player);

/// Whether the chest counts letters. False during its cooldown, in which turns only count towards the next chest.
bool IsChestUnlocked(const PointsChestState& chest);
/// Whether there are rewards to pick. Until the player has picked them all, turns do not count for the next chest.
bool CanOpenChest(const PointsChestState& chest);
/// Returns the index of the highest tier reached with these points; -1 for none.
int ReachedTier(const PointsChestComponent& content, int points);
/// Returns the index of the tier after the reached one; that of the highest tier once it is reached.
int NextTier(const PointsChestComponent& content, int points);

/// Counts one turn with `amount` correct letters.
PlayerCommand CreatePointsChestIncPointsCommand(int amount);
/// Turns over a card; the result holds its reward. The reward is missing if the card was picked before, or if no picks
/// are left.
PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex);
void AddPointsChestCommands(CommandTable& commands);

} // namespace game
