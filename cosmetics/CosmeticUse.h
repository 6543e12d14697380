#pragma once

#include "state/Commands.h"

namespace game {

/// Puts on something that the player owns; 0 takes it off. Frames and names that cost nothing become his own with that.
PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid);
/// Whether that command would be refused: asked before it is offered.
bool CanUseCosmetic(const LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now);
/// For who likes the game's own letters better, without taking his style off.
PlayerCommand CreateHideTileStylesCommand(bool areHidden);
/// What a computer player's letters wear is rolled once and remembered for a while; 0 for nothing.
PlayerCommand CreateBotTileStyleCommand(std::int64_t botId, int tileEtid);
bool AreBotTileStylesOld(const LivePlayer& player, Time now);
void AddCosmeticUseCommands(CommandTable& commands);

/// What a cosmetic costs this player now, and in which resource. Nothing: 0.
struct CosmeticPrice {
    int Amount = 0, Etid = 0;
};
CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now);

} // namespace game
