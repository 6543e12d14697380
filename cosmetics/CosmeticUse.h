#pragma once

#include "state/Commands.h"

namespace game {

/// Puts on something that the player owns; 0 takes it off. Frames and names that cost nothing become his own with that.
PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid);
/// For who likes the game's own letters better, without taking his style off.
PlayerCommand CreateHideTileStylesCommand(bool areHidden);
/// The picture of the player's placed letters; null for the game's own.
const AssetRef* GetTileStyle(const LivePlayer& player);
void AddCosmeticUseCommands(CommandTable& commands);

/// What a cosmetic costs this player now, and in which resource. Nothing: 0.
struct CosmeticPrice {
    int Amount = 0, Etid = 0;
};
CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now);

} // namespace game
