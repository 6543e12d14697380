#pragma once

namespace game {

/// The price of restoring a lapsed streak.
struct StreakPrice {
    int coins = 10;
    bool allowsVideo = false;

    /// Returns the price of restoring a streak of this length. `steps` are sorted by `streak_limit`, the maximum length
    /// for which a step's price applies.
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
