#pragma once

namespace game {

/// The price of restoring a lapsed streak.
struct StreakPrice {
    int coins = 10;
    bool allowsVideo = false;

    /// Returns the price for a streak of this length: the first of the `steps` whose `streak_limit` is not exceeded,
    /// else the last step.
    static StreakPrice Of(const auto& steps, int streak) {
        StreakPrice price;
        for (const auto& step : steps) {
            price = {step.coin_cost(), step.can_w2e()};
            if (step.streak_limit() >= streak) break;
        }
        return price;
    }
};

} // namespace game
