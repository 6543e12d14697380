#pragma once

#include "cosmetics/TileEvents.h"

namespace game {

/// A watched video: counts it, and gives the currency unless a wheel gives the prize.
struct CollectionVideo {
    int currencyEtid = 0, amount = 0;
    bool isRoulette = false;
    int roulettePeriodSeconds = 0;
};
PlayerCommand CreateCollectionEventRvCommand(int eventEtid, CollectionVideo video);
/// A part of some tile for the event's price.
PlayerCommand CreateCollectionEventPurchaseGachaCommand(int eventEtid);
void AddCollectionCommands(CommandTable& commands);
/// Whether the event's wheel gives its rarest prize now: with each tenth free spin, and those paid for after it.
bool IsTenthSpin(const Player& player, const CollectionEventState& set, bool isFree, Time now);

/// How many tiles of the set he has.
int CountCollected(const Player& player, const CollectionEventState& set);
/// All of them, but not yet the tile that he gets for that.
bool IsCollectionRewardDue(const Player& player, const CollectionEventState& set);
int CountTileParts(const Player& player, int tileEtid);

} // namespace game
