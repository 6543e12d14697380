#pragma once

namespace game {

/// What it costs to keep a streak that has lapsed.
struct StreakPrice {
    int coins = 10;
    bool allowsVideo = false;

    /// From the content's steps, each up to so many days; the last stands for all beyond.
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
