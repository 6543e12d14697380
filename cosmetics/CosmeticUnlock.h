#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Resources and the amounts of them to pay.
using CosmeticCosts = std::map<int, int>;

bool OwnsCosmetic(const Player& player, CosmeticKind kind, int cosmeticEtid);
/// Marks a tile style as the player's own.
void OwnTile(Player& player, int tileEtid);
/// How many he had when he got it, which puts them in order. 0 for those of old times.
int NumberOfTile(const Player& player, int tileEtid);
/// Makes a cosmetic the player's own, after taking the costs. It does not put it on.
PlayerCommandResult UnlockCosmetic(LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now,
                                   const CosmeticCosts& costs = {});

PlayerCommand CreateCosmeticUnlockCommand(CosmeticKind kind, int cosmeticEtid, const CosmeticCosts& costs = {});
void AddCosmeticUnlockCommands(CommandTable& commands);

} // namespace game
