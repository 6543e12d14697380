#pragma once

#include "state/LivePlayer.h"

namespace game {

// Face-down cards, whose prizes are won in a fixed order, whichever card the player taps.

constexpr int DailyCardPrizes = 4;
constexpr const char* DailyCardPicks = "picks"; // progress key: number of picks after the free one

struct DailyCard {
    const Grant* Prize = nullptr; // null if the loot table contains nothing that the player can receive
    bool IsWon = false;
    int TappedIndex = 0; // position of the card that the player tapped to win this prize
};
using DailyCards = std::array<DailyCard, DailyCardPrizes>;
DailyCards DailyCardsOf(const DailyBonusState& state);
/// Returns the prize of the next pick; null if there is none.
const DailyCard* NextPrize(const DailyCards& cards);
/// Whether the player can pick a card now, with the free pick or an extra one.
bool CanPickCard(const DailyBonusState& state);
/// Whether the bonus is unlocked and today's free pick is unused.
bool IsFreeCardAvailable(const LivePlayer& player, int etid, Time now);

} // namespace game
