#pragma once

#include "state/Commands.h"

namespace game {

/// Equips a cosmetic that the player owns; 0 unequips it. Also unlocks frames and name styles that cost nothing.
PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid);
/// Whether the player may equip it: it is owned, or is a frame or name that costs nothing.
bool CanUseCosmetic(const LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now);
/// Hides tile styles on the board, without unequipping the player's own.
PlayerCommand CreateHideTileStylesCommand(bool areHidden);
/// Stores the tile style that was picked at random for a bot; 0 for none. The styles of all bots expire together after
/// a while.
PlayerCommand CreateBotTileStyleCommand(std::int64_t botId, int tileEtid);
bool HaveBotTileStylesExpired(const LivePlayer& player, Time now);
void AddCosmeticUseCommands(CommandTable& commands);

/// The price of a cosmetic for this player, and its resource. An amount of 0 means that it is free.
struct CosmeticPrice {
    int Amount = 0, Etid = 0;
};
CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now);

} // namespace game
