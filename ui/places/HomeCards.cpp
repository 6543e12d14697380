#include "ui/places/HomeCards.h"

#include "platform/core/MainLoop.h"

namespace client {

std::map<const HomeEntry*, double> HomeCards::Ranks() const {
    const HomeEntries& home = HomeEntries::Get();
    std::map<const HomeEntry*, double> all;
    for (const HomeEntry* card : home.FindAllVisible<HomeCard>()) all[card] = DefaultRank;
    for (const auto& [place, getRank] : ranks)
        if (const HomeEntry* card = home.FindVisible(place))
            platform::MainLoop::Get().RunGuarded("a card's rank", [&] {
                const double rank = getRank();
                all[card] = rank > DefaultRank && isUnlockedToday(place) ? New : rank;
            });
    for (const HomeCard place : cardsInMatchList)
        if (const HomeEntry* card = home.FindVisible(place); card && all[card] < New) all[card] = Inactive;
    return all;
}

} // namespace client
