#pragma once

#include "platform/core/Task.h"
#include "platform/core/Time.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

namespace game {

class LivePlayer;

/// Describes what the player gets for a rewarded video. All fields except `Reward` are reported to analytics.
struct RewardedVideoOffer {
    std::string Reason, Placement, RewardedCurrency;
    int RewardedAmount = 0;
    /// Commands that give the reward as soon as the player has earned it, even if the ad is still open.
    std::vector<PlayerCommand> Reward;
};

/// The result of a rewarded video.
struct WatchedVideo {
    bool IsRewarded = false;
    std::vector<PlayerCommandResult> Given; // results of the commands in `RewardedVideoOffer::Reward`
    explicit operator bool() const { return IsRewarded; }
};

/// A property of a player's action that achievements can check: `{TurnPoints, 24}`, `{MatchType, "practice"}`.
struct ActionProperty {
    AchievementScoreRequirementType type;
    std::variant<int, std::string> value;
};
/// The progress that one action of the player has made in an achievement.
struct ScoredAchievement {
    const EntityTemplate* achievement;
    int scoreBefore, scoreInc;
    std::vector<ActionProperty> matchingValues;
};
using Scored = std::vector<ScoredAchievement>;

/// The reason why the shop is opened. It decides which part of the shop is shown first.
enum class ShoppingContext { Default, PremiumCurrency, Coins, Ads, OOR, MOTD, Tiles };
struct ShopPurchaseResult {
    bool DidPurchase = false, DidInteractAdLadder = false;
};

/// Callbacks through which code in lower layers calls features in higher layers.
struct FeatureHooks {
    /// Whether the player follows `playerId` on the friends list.
    static inline bool (*IsPlayerFriend)(std::int64_t playerId) = [](std::int64_t) { return false; };
    /// Whether the player has signed in with the social network, or the profile is linked to an account there.
    static inline bool (*IsConnectedToSocialNetwork)() = [] { return false; };
    /// Whether the player has installed the game for a reward from an advertiser.
    static inline bool (*IsInstallIncentivized)() = [] { return false; };

    // --- Actions of the player
    /// Reports an action of the player to the achievements that count it. The values describe the action, for example
    /// which reward was claimed.
    static inline platform::Task<Scored> (*ScoreAchievements)(AchievementScoreActionType action,
                                                              std::vector<ActionProperty> values) =
        [](auto, std::vector<ActionProperty>) -> platform::Task<Scored> { co_return Scored(); };
    /// Called after the player has seen a level-up, once for each new level. `levelIndex` is the new level, counted
    /// from 0.
    static inline void (*CelebrateLevelUp)(int levelIndex) = [](int) {};
    /// Called when a match has ended, unless it was cancelled. `matchesStarted` is the number of matches started so
    /// far.
    static inline void (*LogMatchCompleted)(int matchesStarted) = [](int) {};
    /// Called when a session begins. Starts a new season of achievements if one is due.
    static inline void (*CheckAndStartSeasonalAchievement)() = [] {};
    /// These functions run when a completed online match is counted, even if the opponent was a bot.
    static inline std::set<void (*)(LivePlayer& player, const LogMatchCompletedCommand& match, platform::Time now)>
        OnOnlineMatchCounted;
    /// Completes the current level of the quest. Called when the player has solved its board.
    static inline void (*WinQuestLevel)(LivePlayer& player) = [](LivePlayer&) {};
    /// Resets today's progress in the daily brain challenge. The command that starts a new day for the player calls
    /// this.
    static inline void (*ResetDailyBrainChallenge)(LivePlayer& player) = [](LivePlayer&) {};

    /// Disables tutorials and most limits on how often prompts open. Set in tests and for screenshots.
    static inline bool AreTutorialsAndLimitsOff = false;
    /// Runs the tutorial for this situation, and waits until it ends. Returns false if there is none, or if another
    /// tutorial is running.
    static inline platform::Task<bool> (*RunTutorial)(UxScriptContext context) =
        [](UxScriptContext) -> platform::Task<bool> { co_return false; };
    /// Starts the tutorial of this content record. Does nothing while another tutorial is running.
    static inline void (*StartTutorial)(int etid) = [](int) {};
    /// Shows the rules of the game over the current screen, and waits until the player closes them.
    static inline platform::Task<void> (*ShowRules)() = []() -> platform::Task<void> { co_return; };
    /// Marks all tutorials as complete. Then starts a practice match, unless the player was in a tutorial during a
    /// match. With `confirm`, asks the player first, and returns false if the player declines.
    static inline platform::Task<bool> (*SkipTutorial)(bool confirm) = [](bool) -> platform::Task<bool> {
        co_return false;
    };

    /// Whether the player may be asked to rate the game and has never been asked before.
    static inline bool (*MayAskForFirstRating)() = [] { return false; };
    /// Asks the player to rate the game and waits for the answer. With `force`, asks even if the player was asked
    /// recently or has already rated the game.
    static inline platform::Task<void> (*AskForRating)(bool force) = [](bool) -> platform::Task<void> { co_return; };

    // --- Matches and events
    /// Returns the number of online matches in which it is the player's turn.
    static inline int (*CountMyTurns)() = [] { return 0; };
    /// Returns the price for revealing a letter on the open board, computed from the base price. Returns none if no
    /// board is open.
    static inline std::optional<float> (*GetDirectRevealCost)(float baseCost) = [](float) {
        return std::optional<float>();
    };
    /// Returns the number of running events with this name. For an empty name, returns the number of all running
    /// events.
    static inline int (*CountActiveEvents)(const std::string& templateName) = [](auto&) { return 0; };
    static inline bool (*IsDuelJourneyActive)() = [] { return false; };
    static inline bool (*IsRewardPassActive)() = [] { return false; };
    static inline bool (*IsWackyModeActive)() = [] { return false; };
    static inline bool (*IsProgressionQuestActive)() = [] { return false; };
    /// Returns the id of the currency that the running collection event uses; 0 if there is no such event.
    static inline int (*GetCollectionCurrencyEtid)() = [] { return 0; };
    /// Gives the player league points for an action. `count` says how many times the player has just done it.
    static inline void (*LogLeagueAction)(const std::string& action, int count) = [](auto&, int) {};
    /// Returns the league points that an action earns, without the player's booster. Returns 0 if the player cannot
    /// earn any now.
    static inline int (*GetLeaguePointsForAction)(const std::string& action, int count) = [](auto&, int) { return 0; };
    /// Returns the id of the season whose decorations are shown on boards; 0 if there is none.
    static inline int (*GetActiveSeasonalAchievement)() = [] { return 0; };
    /// Whether there is a solo puzzle that the player can play for free now.
    static inline bool (*IsFreePuzzleAvailable)() = [] { return false; };
    /// Whether the player can still pick today's free card of the daily bonus.
    static inline bool (*IsDailyBonusAvailable)() = [] { return false; };

    // --- The player's profile
    static inline int (*UsingCosmeticFrameEtid)() = [] { return 0; };
    static inline int (*UsingCosmeticNameEtid)() = [] { return 0; };
    /// Pairs of an achievement's id and the number of its tiers that the player has claimed. Contains only active
    /// achievements with at least one claimed tier.
    using Tiers = std::vector<std::pair<int, int>>;
    static inline Tiers (*AchievementTiers)() = [] { return Tiers(); };
    /// Unsubscribes the device from all topics of push notifications.
    static inline platform::Task<void> (*UnsubscribeFromTopics)() = []() -> platform::Task<void> { co_return; };
    /// Uploads the player's statistics and cosmetics, which other players see.
    static inline void (*UpdateProfileMeta)() = [] {};

    // --- The shop. Each task completes when the player closes the shop.
    using Shopping = platform::Task<ShopPurchaseResult>;
    static inline Shopping (*OpenShop)(ShoppingContext context) = [](ShoppingContext) -> Shopping {
        co_return ShopPurchaseResult();
    };
    /// Opens the small shop over a board. If the small shop is locked, opens the full shop on the page for
    /// `fallbackPage`.
    static inline Shopping (*OpenMiniShop)(ShoppingContext fallbackPage) = [](ShoppingContext fallbackPage) {
        return OpenShop(fallbackPage);
    };
    /// Opens the shop of the solo game. Players who are not in its experiment get the full shop.
    static inline Shopping (*OpenSoloShop)(ShoppingContext context) = [](ShoppingContext context) {
        return OpenShop(context);
    };

    /// Offers the player the right to upload a profile picture. Returns whether the player buys it.
    static inline platform::Task<bool> (*OfferCustomPicture)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };

    // --- Ads, and revenue in dollars
    /// Whether the player is among the most active players.
    static inline bool (*IsHighlyActive)() = [] { return false; };
    /// Whether a rewarded video can be shown now. Offer a video only if this is true.
    static inline bool (*IsRewardedVideoAvailable)() = [] { return false; };
    /// Whether a video with a high CPM (revenue per thousand views) can be shown now.
    static inline bool (*IsHighCpmVideoAvailable)() = [] { return false; };
    /// Shows a rewarded video. Gives the reward when the player has watched enough of it.
    static inline platform::Task<WatchedVideo> (*WatchRewardedVideo)(RewardedVideoOffer offer) =
        [](RewardedVideoOffer) -> platform::Task<WatchedVideo> { co_return WatchedVideo(); };
    /// Whether an interstitial is loaded and can be shown now.
    static inline bool (*IsInterstitialReady)() = [] { return false; };
    /// Shows the interstitial or other prompt that is due, if any.
    static inline platform::Task<bool> (*ShowInterstitial)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };
    /// Returns the minimum time between interstitials in seconds. If it is below 1, interstitials do not depend on the
    /// time.
    static inline int (*InterstitialInterval)() = [] { return 0; };
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    /// Called each time the player's total ad revenue reaches another half dollar. The first time, it is called twice:
    /// with `isFirst` true, and then with false.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
    /// These return the CPM of the rewarded video or interstitial that was loaded last.
    using Cpm = std::optional<float>;
    static inline Cpm (*GetCurrentRVCPM)() = [] { return Cpm(); };
    static inline Cpm (*GetCurrentITTCPM)() = [] { return Cpm(); };
};

} // namespace game
