#pragma once

#include "state/Commands.h"

namespace game {

// A chest that fills with the right letters of the player's turns against others. After so many turns it opens: the
// more letters, the more rewards he may pick. Then it rests for some turns.

/// The chest that this player has.
int PointsChestEtid(const LivePlayer& player);
/// How it stands; a new one where he has none yet.
PointsChestState GetPointsChest(const LivePlayer& player);

/// Whether turns count for it, or only for its rest.
bool IsChestUnlocked(const PointsChestState& chest);
/// Whether rewards wait to be picked. Until the last one is, turns count for nothing.
bool CanOpenChest(const PointsChestState& chest);
/// The highest tier that so many points reach; -1 for none.
int ReachedTier(const PointsChestComponent& content, int points);
/// The one after it, or the highest.
int NextTier(const PointsChestComponent& content, int points);

/// A turn with so many right letters.
PlayerCommand CreatePointsChestIncPointsCommand(int amount);
/// Its result tells the reward; none for a card that was picked before, and once all rewards are.
PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex);
void AddPointsChestCommands(CommandTable& commands);

} // namespace game
