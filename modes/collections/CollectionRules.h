#pragma once

#include "cosmetics/TileEvents.h"

namespace game {

/// The reward for a video in a collection event: an amount of a currency or, if `isRoulette` is true, a spin of the
/// prize wheel.
struct CollectionVideo {
    int currencyEtid = 0, amount = 0;
    bool isRoulette = false;
    int roulettePeriodSeconds = 0;
};
PlayerCommand CreateCollectionEventRvCommand(int eventEtid, CollectionVideo video);
/// Buys a random tile part at the event's price.
PlayerCommand CreateCollectionEventPurchaseGachaCommand(int eventEtid);
void AddCollectionCommands(CommandTable& commands);
/// Whether the next spin wins the guaranteed prize. This applies to every tenth free spin, and to the paid spins that
/// directly follow it.
bool IsGuaranteedPrizeSpin(const Player& player, const CollectionEventState& eventState, bool isFree, Time now);

/// Counts the set's tiles that the player owns.
int CountCollected(const Player& player, const CollectionEventState& eventState);
/// Whether the player owns the whole set, but not yet its reward tile.
bool IsCollectionRewardDue(const Player& player, const CollectionEventState& eventState);
int CountTileParts(const Player& player, int tileEtid);

} // namespace game
