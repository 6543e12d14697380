#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Ranks the cards of the carousel on the home screen. The carousel opens at the card with the highest rank.
class HomeCards {
public:
    static constexpr double New = 2, // a playable game that the login calendar has unlocked today
        Claimable = 1,               // the player can claim a reward
        DailyGame = .4,              // a daily game or an event that the player can play
        DefaultRank = .02,           // of cards whose feature sets no rank, or that offer nothing special now
        Offer = 0,                   // the card offers something for sale
        Inactive = -1;               // the card offers nothing to do now, or is also in the match list

    /// Returns the rank of a card whose feature has a goal. `done` is the player's progress towards `goal`.
    static double RankByProgress(int done, int goal) {
        return .1 + .9 * std::clamp(double(done) / std::max(1, goal), 0., 1.);
    }

    static HomeCards& Get() { return platform::Engine::Get().Part<HomeCards>(); }
    /// Sets the function that returns the rank of a card. It is called whenever the carousel compares its cards, but
    /// only while the card is visible.
    void SetRank(HomeCard card, std::function<double()> rank) { ranks.emplace(card, std::move(rank)); }
    /// Sets the cards that are also in the match list below the carousel. They get the lowest rank, except for a game
    /// that was unlocked today.
    void SetCardsInMatchList(std::set<HomeCard> cards) { cardsInMatchList = std::move(cards); }

    /// Returns whether the login calendar has unlocked the card's game today. The calendar sets this function.
    std::function<bool(HomeCard card)> isUnlockedToday = [](HomeCard) { return false; };

    /// Returns the ranks of all cards that are shown now.
    std::map<const HomeEntry*, double> Ranks() const;

private:
    std::map<HomeCard, std::function<double()>> ranks;
    std::set<HomeCard> cardsInMatchList;
};

} // namespace client
