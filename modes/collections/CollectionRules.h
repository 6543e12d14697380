#pragma once

#include "cosmetics/TileEvents.h"

namespace game {

/// If `isRoulette` is true, CollectionEventRvCommand does not grant `amount`.
struct CollectionVideo {
    int currencyEtid = 0, amount = 0;
    bool isRoulette = false;
    int roulettePeriodSeconds = 0;
};
PlayerCommand CreateCollectionEventRvCommand(int eventEtid, CollectionVideo video);
/// Buys a random tile part at the event's price.
PlayerCommand CreateCollectionEventPurchaseGachaCommand(int eventEtid);
void AddCollectionCommands(CommandTable& commands);
/// Every tenth free spin wins the guaranteed prize.
bool IsGuaranteedPrizeSpin(const Player& player, const CollectionEventState& eventState, bool isFree, Time now);

/// Counts the set's tiles that the player owns.
int CountCollected(const Player& player, const CollectionEventState& eventState);
/// Whether the player owns the whole set, but not yet its reward tile.
bool IsCollectionRewardDue(const Player& player, const CollectionEventState& eventState);
int CountTileParts(const Player& player, int tileEtid);

} // namespace game
