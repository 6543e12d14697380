#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Amounts to pay, by resource.
using CosmeticCosts = std::map<int, int>;

bool OwnsCosmetic(const Player& player, CosmeticKind kind, int cosmeticEtid);
/// Adds a tile style to those that the player owns.
void AddOwnedTile(Player& player, int tileEtid);
/// Returns the tile's number in the order in which the player got them; 0 for tiles from before they were numbered.
int GetTileNumber(const Player& player, int tileEtid);
/// Charges the costs and unlocks a cosmetic for the player. It does not equip it.
PlayerCommandResult UnlockCosmetic(LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now,
                                   const CosmeticCosts& costs = {});

PlayerCommand CreateCosmeticUnlockCommand(CosmeticKind kind, int cosmeticEtid, const CosmeticCosts& costs = {});
void AddCosmeticUnlockCommands(CommandTable& commands);

} // namespace game
