#pragma once

#include "state/LivePlayer.h"

namespace game {

// A hand of cards, face down. Four of them are prizes, which are won in their order whichever card is tapped; the
// others only show what else could have been there. The first pick is free, each further one is paid with a video.

constexpr int DailyCardPrizes = 4;
constexpr const char* DailyCardPicks = "picks"; // that were paid for

struct DailyCard {
    const Grant* Prize = nullptr; // null where the table had nothing left
    bool IsWon = false;
    int Place = 0; // that he has tapped
};
using DailyCards = std::array<DailyCard, DailyCardPrizes>;
DailyCards DailyCardsOf(const DailyBonusState& state);
/// The prize that the next pick wins; null when there is none.
const DailyCard* NextOf(const DailyCards& cards);
/// Whether he may tap one now.
bool CanPickCard(const DailyBonusState& state);
/// Whether today's first card, the free one, still lies there.
bool IsFreeCardWaiting(const LivePlayer& player, int etid, Time now);

} // namespace game
