#pragma once

#include "state/Commands.h"

namespace game {

// A chest that fills with the correct letters of the player's turns against others. After a number of turns it opens:
// the more letters, the more rewards the player may pick. Then it has a cooldown of some turns.

/// Returns the chest of the player's experiment variant.
int PointsChestEtid(const LivePlayer& player);
/// Returns the chest's state; a new chest if the player has none yet.
PointsChestState GetPointsChest(const LivePlayer& player);

/// Whether turns fill the chest; otherwise they only count down its cooldown.
bool IsChestUnlocked(const PointsChestState& chest);
/// Whether there are rewards to pick. Until all are picked, turns do not count.
bool CanOpenChest(const PointsChestState& chest);
/// Returns the highest tier reached with these points; -1 for none.
int ReachedTier(const PointsChestComponent& content, int points);
/// Returns the tier after the one reached, or the highest.
int NextTier(const PointsChestComponent& content, int points);

/// Counts a turn with `amount` correct letters.
PlayerCommand CreatePointsChestIncPointsCommand(int amount);
/// Turns over a card; the result holds the reward. None for a card that was picked before, or if no picks are left.
PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex);
void AddPointsChestCommands(CommandTable& commands);

} // namespace game
