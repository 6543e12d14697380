#pragma once

#include "cosmetics/TileEvents.h"

namespace game {

/// Parameters of CollectionEventRvCommand, which counts a rewarded video of the collection and grants `amount` of the
/// currency `currencyEtid`. If `isRoulette` is true, the command belongs to a spin of the prize wheel. It then grants
/// nothing, since the wheel grants its own prize.
struct CollectionVideo {
    int currencyEtid = 0, amount = 0;
    bool isRoulette = false;
    int roulettePeriodSeconds = 0;
};
PlayerCommand CreateCollectionEventRvCommand(int eventEtid, CollectionVideo video);
/// Buys a random tile part at the event's price.
PlayerCommand CreateCollectionEventPurchaseGachaCommand(int eventEtid);
void AddCollectionCommands(CommandTable& commands);
/// Whether the next spin of the collection's prize wheel wins the guaranteed prize. Only free spins are counted, and
/// every tenth one wins it. Paid spins between the tenth free spin and the next one win it, too.
bool IsGuaranteedPrizeSpin(const Player& player, const CollectionEventState& eventState, bool isFree, Time now);

/// Counts the set's tiles that the player owns.
int CountCollected(const Player& player, const CollectionEventState& eventState);
/// Whether the player owns the whole set, but not yet its reward tile.
bool IsCollectionRewardDue(const Player& player, const CollectionEventState& eventState);
int CountTileParts(const Player& player, int tileEtid);

} // namespace game
