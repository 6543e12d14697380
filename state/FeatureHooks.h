#pragma once

#include <cstdint>
#include <string>

namespace game {

/// What the player's rules ask and tell features that stand above them. A feature puts its own functions here when it
/// registers. Until then everything is answered as for a player who has never used it, and what is told is not heard.
struct FeatureHooks {
    /// Whether the player follows somebody on the friends list.
    static inline bool (*IsPlayerFriend)(std::int64_t playerId) = [](std::int64_t) { return false; };

    // --- Services that follow revenue, in dollars.
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    static inline void (*LogAdsRevenue)(double amount, const std::string& currency) = [](double, auto&) {};
    /// Another half dollar from ads.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
};

} // namespace game
