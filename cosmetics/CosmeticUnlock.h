#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// The costs of a cosmetic: amounts by the entity template id of the resource.
using CosmeticCosts = std::map<int, int>;

bool OwnsCosmetic(const Player& player, CosmeticKind kind, int cosmeticEtid);
/// Adds a tile style to those that the player owns, and records its position in the order of receipt.
void AddOwnedTile(Player& player, int tileEtid);
/// Returns 1 for the first tile style that the player received, 2 for the second, and so on; 0 if the number was not
/// stored.
int GetTileNumber(const Player& player, int tileEtid);
/// Gives the player a cosmetic and deducts its costs. If the player cannot pay or already owns the cosmetic, changes
/// nothing and returns an error.
PlayerCommandResult UnlockCosmetic(LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now,
                                   const CosmeticCosts& costs = {});

PlayerCommand CreateCosmeticUnlockCommand(CosmeticKind kind, int cosmeticEtid, const CosmeticCosts& costs = {});
void AddCosmeticUnlockCommands(CommandTable& commands);

} // namespace game
