#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// At which card the strip at home opens: at a game that he was told opens today, then at what waits for him, else at
/// what he has almost reached. A feature says how far he is with its own:
///
///     HomeCards::Get().Rank(HomeCard::PointsChest, [] { return IsFull() ? HomeCards::Waits : HomeCards::Share(3, 5);
///     });
class HomeCards {
public:
    static constexpr double New = 2, // opened today, and there is something to do
        Waits = 1,                   // something to take
        ForToday = .4,               // a game of the day that he has not played yet
        Unranked = .02,              // features that say nothing
        Offer = 0,                   // whoever wants to sell
        Asleep = -1;                 // nothing to do there before tomorrow, or it has a page of its own

    /// Which share of the way to a goal he has come.
    static double Share(int done, int goal) { return .1 + .9 * std::clamp(double(done) / std::max(1, goal), 0., 1.); }

    static HomeCards& Get() { return platform::Engine::Get().Part<HomeCards>(); }
    /// Asked often, and only while the card is wanted.
    void Rank(HomeCard card, std::function<double()> rank) { ranks.emplace(card, std::move(rank)); }
    /// What stands among the matches, right below the strip. There it need not open.
    void SetListed(std::set<HomeCard> cards) { listed = std::move(cards); }

    /// Set by whoever tells the player what opens today.
    std::function<bool(HomeCard card)> opensToday = [](HomeCard) { return false; };

    /// Of all cards that are wanted now.
    std::map<const HomeEntry*, double> Ranks() const;

private:
    std::map<HomeCard, std::function<double()>> ranks;
    std::set<HomeCard> listed;
};

} // namespace client
