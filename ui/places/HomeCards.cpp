#include "ui/places/HomeCards.h"

#include "platform/core/MainLoop.h"

namespace client {

HomeCards::Strip HomeCards::InOrder() const {
    const HomeEntries& home = HomeEntries::Get();
    std::map<const HomeEntry*, double> rankOf;
    for (const auto& [card, rank] : ranks)
        if (const HomeEntry* entry = home.FindWanted(card)) {
            double& its = rankOf[entry] = Unranked;
            platform::MainLoop::Get().Guard("a card's rank", [&] { its = rank(); });
        }
    auto elsewhere = listed;
    const auto pills = home.Wanted<HomePill>();
    if (!pills.empty() && pills.front() == home.FindWanted(HomePill::PickPrize)) elsewhere.insert(HomeCard::PickPrize);
    for (const HomeCard card : elsewhere)
        if (const HomeEntry* entry = home.FindWanted(card)) rankOf[entry] = LeftOut;

    auto cards = home.Wanted<HomeCard>();
    for (const HomeEntry* card : cards) rankOf.try_emplace(card, Unranked);
    std::erase_if(cards, [&](const HomeEntry* card) { return rankOf.at(card) < 0; });
    std::ranges::stable_sort(cards, std::greater(), [&](const HomeEntry* card) { return rankOf.at(card); });
    const auto countAbove = [&](double least) {
        return int(std::ranges::count_if(cards, [&](const HomeEntry* card) { return rankOf.at(card) >= least; }));
    };
    const int waiting = countAbove(Waits), turning = waiting > 0 ? waiting : countAbove(Unranked);
    return {std::move(cards), turning};
}

} // namespace client
