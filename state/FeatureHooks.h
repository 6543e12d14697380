#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

/// What the player's rules ask and tell features that stand above them. A feature puts its own functions here when it
/// registers. Until then everything is answered as for a player who has never used it, and what is told is not heard.
struct FeatureHooks {
    /// Whether the player follows somebody on the friends list.
    static inline bool (*IsPlayerFriend)(std::int64_t playerId) = [](std::int64_t) { return false; };
    /// Whether the player's profile is connected to the social network, or shows his picture from there.
    static inline bool (*IsConnectedToSocialNetwork)() = [] { return false; };
    /// Whether an advertiser rewards the player for having installed the game.
    static inline bool (*IsInstallIncentivized)() = [] { return false; };

    // --- What he has done
    /// Something happened that achievements count; the text says more, such as which reward was claimed.
    static inline void (*ScoreAchievements)(AchievementScoreActionType action, const std::string& value) = [](auto,
                                                                                                              auto&) {};
    /// The player has seen that he reached a level, counted from 0.
    static inline void (*CelebrateLevelUp)(int levelIndex) = [](int) {};

    // --- What his profile shows
    static inline int (*UsingCosmeticFrameEtid)() = [] { return 0; };
    static inline int (*UsingCosmeticNameEtid)() = [] { return 0; };
    /// The tier of each achievement that is active, by its content record.
    using Tiers = std::vector<std::pair<int, int>>;
    static inline Tiers (*AchievementTiers)() = [] { return Tiers(); };

    // --- Revenue, in dollars
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    /// Another half dollar from ads.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
    /// What a thousand views of the next video or interstitial would bring; nothing while there are no ads.
    using Price = std::optional<float>;
    static inline Price (*GetCurrentRVCPM)() = [] { return Price(); };
    static inline Price (*GetCurrentITTCPM)() = [] { return Price(); };
};

} // namespace game
