#include "ui/places/HomeCards.h"

#include "platform/core/MainLoop.h"

namespace client {

double HomeCards::RankOf(const HomeEntry& card) const {
    const HomeEntries& home = HomeEntries::Get();
    const auto isIt = [&](HomeCard place) { return home.FindWanted(place) == &card; };
    if (std::ranges::any_of(listed, isIt)) return Asleep;
    double rank = Unranked;
    for (const auto& [place, ask] : ranks)
        if (isIt(place)) platform::MainLoop::Get().Guard("a card's rank", [&] { rank = ask(); });
    return rank;
}

} // namespace client
