#pragma once

#include "state/Commands.h"

namespace game {

/// Creates a command that equips a cosmetic; a `cosmeticEtid` of 0 unequips the current one.
PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid);
/// Whether the player may equip the cosmetic: the player owns it, or it is a frame or name style that costs nothing.
/// Also true if `cosmeticEtid` is 0, which unequips the current cosmetic.
bool CanUseCosmetic(const LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now);
/// Creates a command that shows or hides all tile styles on boards. The player's own style stays equipped.
PlayerCommand CreateHideTileStylesCommand(bool areHidden);
/// Creates a command that stores which tile style a bot uses; 0 for the default style.
PlayerCommand CreateBotTileStyleCommand(std::int64_t botId, int tileEtid);
bool HaveBotTileStylesExpired(const LivePlayer& player, Time now);
void AddCosmeticUseCommands(CommandTable& commands);

/// The price of a cosmetic for this player. `Etid` is the resource to pay with. If `Amount` is 0, the cosmetic is free.
struct CosmeticPrice {
    int Amount = 0, Etid = 0;
};
CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now);

} // namespace game
