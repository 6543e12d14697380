#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Ranks the cards of the carousel at home, which opens at the highest one: a game that opens today, then a card with
/// something to claim or to do, then the goal that is nearest. A feature ranks its own card:
///
///     HomeCards::Get().Rank(HomeCard::PointsChest, [] { return IsFull() ? HomeCards::Waits : HomeCards::Share(3, 5);
///     });
class HomeCards {
public:
    static constexpr double New = 2, // announced for today, with something to do
        Claimable = 1,               // a reward to claim
        DailyGame = .4,              // a daily game, not played yet
        Unranked = .02,              // no rank given
        Offer = 0,                   // something for sale
        Inactive = -1;               // nothing to do before tomorrow, or listed elsewhere

    /// Returns the rank of a card for its progress towards a goal.
    static double RankByProgress(int done, int goal) {
        return .1 + .9 * std::clamp(double(done) / std::max(1, goal), 0., 1.);
    }

    static HomeCards& Get() { return platform::Engine::Get().Part<HomeCards>(); }
    /// `rank` is called often, but only while the card is shown.
    void Rank(HomeCard card, std::function<double()> rank) { ranks.emplace(card, std::move(rank)); }
    /// Sets the cards that are also in the match list below the carousel. The carousel opens at these only if they are
    /// new today.
    void SetListed(std::set<HomeCard> cards) { listed = std::move(cards); }

    /// Set by the feature that announces what opens today.
    std::function<bool(HomeCard card)> opensToday = [](HomeCard) { return false; };

    /// Returns the ranks of all cards that are shown now.
    std::map<const HomeEntry*, double> Ranks() const;

private:
    std::map<HomeCard, std::function<double()>> ranks;
    std::set<HomeCard> listed;
};

} // namespace client
