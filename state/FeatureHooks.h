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

/// What a rewarded video is offered for. The names go to analytics.
struct RewardedVideoOffer {
    std::string Reason, Placement, RewardedCurrency;
    int RewardedAmount = 0;
    /// Commands that give the reward. They run together and are saved as soon as the reward is earned, since the player
    /// may close the app on the end card. The caller updates the screen.
    std::vector<PlayerCommand> Reward;
};

/// The result of a rewarded video.
struct WatchedVideo {
    bool IsRewarded = false;
    std::vector<PlayerCommandResult> Given; // results of the offer's commands
    explicit operator bool() const { return IsRewarded; }
};

/// A property of a player's action, for achievements: `{TurnPoints, 24}`, `{MatchType, "practice"}`.
struct ScoreValue {
    AchievementScoreRequirementType type;
    std::variant<int, std::string> value;
};
/// The progress that an action made in one achievement.
struct ScoredAchievement {
    const EntityTemplate* achievement;
    int scoreBefore, scoreInc;
    std::vector<ScoreValue> passed;
};
using Scored = std::vector<ScoredAchievement>;

/// Why the shop opens, which decides its first page.
enum class ShoppingContext { Default, PremiumCurrency, Coins, Ads, OOR, MOTD, Tiles };
struct ShopPurchaseResult {
    bool DidPurchase = false, DidInteractAdLadder = false;
};

/// Callbacks from the player's rules to the features above them. A feature sets its functions when it registers. Until
/// then the defaults answer as for a player who has never used it. Types of requirements and grants are registered in
/// the same way: see `UnregisteredRequirements` and `UnregisteredGrants`.
struct FeatureHooks {
    /// Whether the player follows `playerId` on the friends list.
    static inline bool (*IsPlayerFriend)(std::int64_t playerId) = [](std::int64_t) { return false; };
    /// Whether the player's profile is connected to the social network, or shows a picture from there.
    static inline bool (*IsConnectedToSocialNetwork)() = [] { return false; };
    /// Whether an advertiser rewards the player for having installed the game.
    static inline bool (*IsInstallIncentivized)() = [] { return false; };

    // --- Actions of the player
    /// Reports an action that achievements count. The values describe it, for instance which reward was claimed.
    static inline platform::Task<Scored> (*ScoreAchievements)(AchievementScoreActionType action,
                                                              std::vector<ScoreValue> values) =
        [](auto, std::vector<ScoreValue>) -> platform::Task<Scored> { co_return Scored(); };
    /// Called when the player has seen a level-up; levels count from 0.
    static inline void (*CelebrateLevelUp)(int levelIndex) = [](int) {};
    /// Called when a match is over, with the number of matches started so far.
    static inline void (*LogMatchCompleted)(int matchesStarted) = [](int) {};
    /// Called when a session begins, which may start a season of achievements.
    static inline void (*CheckAndStartSeasonalAchievement)() = [] {};
    /// Called within the command that counts a match against another player.
    static inline std::set<void (*)(LivePlayer& player, const LogMatchCompletedCommand& match, platform::Time now)>
        OnDuelCounted;
    /// Called within the command that solves the board of the quest's level.
    static inline void (*WinQuestLevel)(LivePlayer& player) = [](LivePlayer&) {};
    /// Called within the command that begins a new day.
    static inline void (*ResetDailyBrainChallenge)(LivePlayer& player) = [](LivePlayer&) {};

    /// Set in tests and screenshots: no tutorials, and no pacing for new players.
    static inline bool AreTutorialsOff = false;
    /// Runs the tutorial for this context, such as the first board, to its end. Returns whether there was one.
    static inline platform::Task<bool> (*RunTutorial)(UxScriptContext context) =
        [](UxScriptContext) -> platform::Task<bool> { co_return false; };
    /// Starts a tutorial, by its content record, unless one is running.
    static inline void (*StartTutorial)(int etid) = [](int) {};
    /// Shows the rules over the current screen until the player closes them.
    static inline platform::Task<void> (*ShowRules)() = []() -> platform::Task<void> { co_return; };
    /// Ends the first tutorials for good, after asking the player if `confirm` is set. Returns whether it did.
    static inline platform::Task<bool> (*SkipTutorial)(bool confirm) = [](bool) -> platform::Task<bool> {
        co_return false;
    };

    /// Whether the player may be asked for a rating, and never was.
    static inline bool (*MayAskForFirstRating)() = [] { return false; };
    /// Asks for a rating and waits for the answer; with `force` even if the player was asked recently.
    static inline platform::Task<void> (*AskForRating)(bool force) = [](bool) -> platform::Task<void> { co_return; };

    // --- Matches and events
    /// Returns the number of matches against others that wait for the player's move.
    static inline int (*CountRealMatches)() = [] { return 0; };
    /// Returns the price of revealing a letter on the open board, from the base price; none without a board.
    static inline std::optional<float> (*GetDirectRevealCost)(float baseCost) = [](float) {
        return std::optional<float>();
    };
    /// Returns the number of running events with this name; of all events if it is empty.
    static inline int (*CountActiveEvents)(const std::string& templateName) = [](auto&) { return 0; };
    static inline bool (*IsDuelJourneyActive)() = [] { return false; };
    static inline bool (*IsRewardPassActive)() = [] { return false; };
    static inline bool (*IsWackyModeActive)() = [] { return false; };
    static inline bool (*IsProgressionQuestActive)() = [] { return false; };
    /// Returns the currency of the running collection event; 0 for none.
    static inline int (*GetCollectionCurrencyEtid)() = [] { return 0; };
    /// Counts an action, `count` times, for the player's league.
    static inline void (*LogLeagueAction)(const std::string& action, int count) = [](auto&, int) {};
    /// Returns the league points for an action; 0 for a player without a league.
    static inline int (*GetLeaguePointsForAction)(const std::string& action, int count) = [](auto&, int) { return 0; };
    /// Returns the content record of the season whose decorations the boards show; 0 for none.
    static inline int (*GetActiveSeasonalAchievement)() = [] { return 0; };
    /// Whether a puzzle of this month can be played for free.
    static inline bool (*IsFreePuzzleAvailable)() = [] { return false; };
    /// Whether today's free gift is unclaimed.
    static inline bool (*IsDailyBonusAvailable)() = [] { return false; };

    // --- The player's profile
    static inline int (*UsingCosmeticFrameEtid)() = [] { return 0; };
    static inline int (*UsingCosmeticNameEtid)() = [] { return 0; };
    /// Pairs of an achievement's content record and the number of its claimed tiers. Includes only active achievements
    /// with claimed tiers.
    using Tiers = std::vector<std::pair<int, int>>;
    static inline Tiers (*AchievementTiers)() = [] { return Tiers(); };
    /// Unsubscribes from all topics of push notifications.
    static inline platform::Task<void> (*UnsubscribeFromTopics)() = []() -> platform::Task<void> { co_return; };
    /// Updates the profile that other players see.
    static inline void (*UpdateProfileMeta)() = [] {};

    // --- The shop. Each task ends when the player closes the shop.
    using Shopping = platform::Task<ShopPurchaseResult>;
    static inline Shopping (*OpenShop)(ShoppingContext context) = [](ShoppingContext) -> Shopping {
        co_return ShopPurchaseResult();
    };
    /// Opens the small shop over a board if it is unlocked, else the full one.
    static inline Shopping (*OpenMiniShop)(ShoppingContext otherwise) = [](ShoppingContext otherwise) {
        return OpenShop(otherwise);
    };
    /// Opens the shop of the solo game if there is one, else the full one.
    static inline Shopping (*OpenSoloShop)(ShoppingContext context) = [](ShoppingContext context) {
        return OpenShop(context);
    };

    /// Offers the custom profile picture. Returns whether it was bought; the context names the place of the offer.
    static inline platform::Task<bool> (*OfferCustomPicture)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };

    // --- Videos and revenue, in dollars
    /// Whether the player is among the most active ones.
    static inline bool (*IsHighlyActive)() = [] { return false; };
    /// Whether a rewarded video can be shown now. If not, none is offered.
    static inline bool (*IsRewardedVideoAvailable)() = [] { return false; };
    /// Whether a video with a high CPM can be shown now.
    static inline bool (*IsHighCpmVideoAvailable)() = [] { return false; };
    /// Shows a video and gives the reward once the player has seen enough of it.
    static inline platform::Task<WatchedVideo> (*WatchRewardedVideo)(RewardedVideoOffer offer) =
        [](RewardedVideoOffer) -> platform::Task<WatchedVideo> { co_return WatchedVideo(); };
    /// Whether an interstitial could be shown now.
    static inline bool (*IsInterstitialReady)() = [] { return false; };
    /// Shows an interstitial if one is due, and ends when it is closed. The context names the place ("solo_mode").
    static inline platform::Task<bool> (*ShowInterstitial)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };
    /// Returns the time between interstitials in seconds; below 1, none are shown by time.
    static inline int (*InterstitialInterval)() = [] { return 0; };
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    /// Called for each half dollar of ad revenue.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
    /// Return the CPM of the next rewarded video or interstitial; none without ads.
    using Price = std::optional<float>;
    static inline Price (*GetCurrentRVCPM)() = [] { return Price(); };
    static inline Price (*GetCurrentITTCPM)() = [] { return Price(); };
};

} // namespace game
