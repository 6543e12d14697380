#pragma once

#include "platform/core/Task.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

class LivePlayer;

/// What a video is offered for. The names go to analytics.
struct RewardedVideoOffer {
    std::string Reason, Placement, RewardedCurrency;
    int RewardedAmount = 0;
};

/// What the player's rules ask and tell features that stand above them. A feature puts its own functions here when it
/// registers. Until then everything is answered as for a player who has never used it, and what is told is not heard.
/// Types of requirements and of grants are taken over in the same way: see `OpenRequirements` and `OpenGrants`.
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
    /// A match is over; how many he has begun so far.
    static inline void (*LogMatchCompleted)(int matchesStarted) = [](int) {};
    /// A session has begun: a season of achievements may begin with it.
    static inline void (*CheckAndStartSeasonalAchievement)() = [] {};
    /// A new game day, in the command that begins it.
    static inline void (*ResetDailyBrainChallenge)(LivePlayer& player) = [](LivePlayer&) {};

    // --- His matches and events
    /// How many matches against others wait for the player's move.
    static inline int (*CountRealMatches)() = [] { return 0; };
    /// What showing a letter costs on the open board, where the basic price is the argument; nothing without a board.
    static inline std::optional<float> (*GetDirectRevealCost)(float baseCost) = [](float) {
        return std::optional<float>();
    };
    /// How many events of the backend run with this name; of all names when it is empty.
    static inline int (*CountActiveEvents)(const std::string& templateName) = [](auto&) { return 0; };
    static inline bool (*IsDuelJourneyActive)() = [] { return false; };
    static inline bool (*IsRewardPassActive)() = [] { return false; };
    static inline bool (*IsWackyModeActive)() = [] { return false; };
    static inline bool (*IsProgressionQuestActive)() = [] { return false; };
    /// The currency of the collection event that runs; 0 for none.
    static inline int (*GetCollectionCurrencyEtid)() = [] { return 0; };
    /// What something that the player does brings in his league.
    static inline int (*GetLeaguePointsForAction)(const std::string& action) = [](auto&) { return 0; };

    // --- What his profile shows
    static inline int (*UsingCosmeticFrameEtid)() = [] { return 0; };
    static inline int (*UsingCosmeticNameEtid)() = [] { return 0; };
    /// The tier of each achievement that is active, by its content record.
    using Tiers = std::vector<std::pair<int, int>>;
    static inline Tiers (*AchievementTiers)() = [] { return Tiers(); };
    /// What other players' games are told of him has changed.
    static inline void (*UpdateProfileMeta)() = [] {};

    // --- Videos and revenue, in dollars
    /// Shows a video. Whether the player has seen enough of it to get the reward.
    static inline platform::Task<bool> (*WatchRewardedVideo)(RewardedVideoOffer offer) =
        [](RewardedVideoOffer) -> platform::Task<bool> { co_return false; };
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    /// Another half dollar from ads.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
    /// What a thousand views of the next video or interstitial would bring; nothing while there are no ads.
    using Price = std::optional<float>;
    static inline Price (*GetCurrentRVCPM)() = [] { return Price(); };
    static inline Price (*GetCurrentITTCPM)() = [] { return Price(); };
};

} // namespace game
