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

/// What a video is offered for. The names go to analytics.
struct RewardedVideoOffer {
    std::string Reason, Placement, RewardedCurrency;
    int RewardedAmount = 0;
    /// What the player gets for it, run together and saved at the moment in which he has earned it: he may close the
    /// app on the video's last picture. What merely acts on the screen is left to the caller.
    std::vector<PlayerCommand> Reward;
};

/// How a video for a reward ended.
struct WatchedVideo {
    bool IsRewarded = false;
    std::vector<PlayerCommandResult> Given; // what the commands of the offer answered
    explicit operator bool() const { return IsRewarded; }
};

/// Something about what the player did that achievements ask for: `{TurnPoints, 24}`, `{MatchType, "practice"}`.
struct ScoreValue {
    AchievementScoreRequirementType type;
    std::variant<int, std::string> value;
};
/// What it brought in one achievement.
struct ScoredAchievement {
    const EntityTemplate* achievement;
    int scoreBefore, scoreInc;
    std::vector<ScoreValue> passed;
};
using Scored = std::vector<ScoredAchievement>;

/// What the player looks for in the shop, which opens it on another page.
enum class ShoppingContext { Default, PremiumCurrency, Coins, Ads, OOR, MOTD, Tiles };
struct ShopPurchaseResult {
    bool DidPurchase = false, DidInteractAdLadder = false;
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
    /// Something happened that achievements count; the values say more, such as which reward was claimed.
    static inline platform::Task<Scored> (*ScoreAchievements)(AchievementScoreActionType action,
                                                              std::vector<ScoreValue> values) =
        [](auto, std::vector<ScoreValue>) -> platform::Task<Scored> { co_return Scored(); };
    /// The player has seen that he reached a level, counted from 0.
    static inline void (*CelebrateLevelUp)(int levelIndex) = [](int) {};
    /// A match is over; how many he has begun so far.
    static inline void (*LogMatchCompleted)(int matchesStarted) = [](int) {};
    /// A session has begun: a season of achievements may begin with it.
    static inline void (*CheckAndStartSeasonalAchievement)() = [] {};
    /// A duel against somebody was counted, in the command that does so. Each that is in here adds what it brings.
    static inline std::set<void (*)(LivePlayer& player, const LogMatchCompletedCommand& match, platform::Time now)>
        DuelCounted;
    /// The board of the quest's level was solved, in the command that solved it.
    static inline void (*WinQuestLevel)(LivePlayer& player) = [](LivePlayer&) {};
    /// A new game day, in the command that begins it.
    static inline void (*ResetDailyBrainChallenge)(LivePlayer& player) = [](LivePlayer&) {};

    /// Tests and pictures of screens show players who know the game. The pace of newcomers is off with the lessons.
    static inline bool AreLessonsOff = false;
    /// A lesson that begins there, such as on his first board. Ends with it; whether there was one.
    static inline platform::Task<bool> (*Teach)(UxScriptContext context) = [](UxScriptContext) -> platform::Task<bool> {
        co_return false;
    };
    /// One lesson, by its content record, unless there is one already.
    static inline void (*BeginLesson)(int etid) = [](int) {};
    /// The rules on a few pages, over whatever is open. Ends when he has closed them.
    static inline platform::Task<void> (*ShowRules)() = []() -> platform::Task<void> { co_return; };
    /// He knows the game: its first lessons are over for good, and the board leads home. Asks him first, if told to.
    /// Whether he did.
    static inline platform::Task<bool> (*SkipTutorial)(bool confirm) = [](bool) -> platform::Task<bool> {
        co_return false;
    };

    /// Whether he may be asked for stars, which he never was.
    static inline bool (*MayAskForFirstRating)() = [] { return false; };
    /// How many stars he gives; with force also when he was asked a moment ago. Ends when he has answered.
    static inline platform::Task<void> (*AskForRating)(bool force) = [](bool) -> platform::Task<void> { co_return; };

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
    /// He did something that his league counts, so many times.
    static inline void (*LogLeagueAction)(const std::string& action, int count) = [](auto&, int) {};
    /// What something that the player does brings in his league; nothing for who is in none.
    static inline int (*GetLeaguePointsForAction)(const std::string& action, int count) = [](auto&, int) { return 0; };
    /// The record of the season whose decorations lie on the boards of his matches; 0 for none.
    static inline int (*GetActiveSeasonalAchievement)() = [] { return 0; };
    /// Whether a puzzle of this month waits for him.
    static inline bool (*IsPuzzleWaiting)() = [] { return false; };
    /// Whether today's free gift lies there still.
    static inline bool (*IsDailyBonusWaiting)() = [] { return false; };

    // --- What his profile shows
    static inline int (*UsingCosmeticFrameEtid)() = [] { return 0; };
    static inline int (*UsingCosmeticNameEtid)() = [] { return 0; };
    /// The tier of each achievement that is active, by its content record.
    using Tiers = std::vector<std::pair<int, int>>;
    static inline Tiers (*AchievementTiers)() = [] { return Tiers(); };
    /// He no longer hears of the topics that he is subscribed to; those he may hear of are chosen anew.
    static inline platform::Task<void> (*LeaveTopics)() = []() -> platform::Task<void> { co_return; };
    /// What other players' games are told of him has changed.
    static inline void (*UpdateProfileMeta)() = [] {};

    // --- The shop. Each ends when the player has closed it.
    using Shopping = platform::Task<ShopPurchaseResult>;
    static inline Shopping (*OpenShop)(ShoppingContext context) = [](ShoppingContext) -> Shopping {
        co_return ShopPurchaseResult();
    };
    /// The small shop that lies over a board, as soon as the player has it; else the whole one.
    static inline Shopping (*OpenMiniShop)(ShoppingContext otherwise) = [](ShoppingContext otherwise) {
        return OpenShop(otherwise);
    };
    /// The shop of the solo game where there is one; else the whole one.
    static inline Shopping (*OpenSoloShop)(ShoppingContext context) = [](ShoppingContext context) {
        return OpenShop(context);
    };

    /// What lets him show a picture of his own. Whether he has bought it; the context says where it was offered.
    static inline platform::Task<bool> (*OfferOwnPicture)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };

    // --- Videos and revenue, in dollars
    /// Whether he is among those who play most.
    static inline bool (*PlaysMuch)() = [] { return false; };
    /// Whether a video for a reward can be shown now. While the answer is no, nothing offers one.
    static inline bool (*IsRewardedVideoAvailable)() = [] { return false; };
    /// Whether a video can be shown now that advertisers pay especially well for.
    static inline bool (*IsHighPriceVideoAvailable)() = [] { return false; };
    /// Shows a video and gives the reward once the player has seen enough of it.
    static inline platform::Task<WatchedVideo> (*WatchRewardedVideo)(RewardedVideoOffer offer) =
        [](RewardedVideoOffer) -> platform::Task<WatchedVideo> { co_return WatchedVideo(); };
    /// Whether an ad that nobody asked for could be shown now.
    static inline bool (*IsInterstitialReady)() = [] { return false; };
    /// Shows one if it is due there; the context says what it comes between ("solo_mode"). Ends when it is gone.
    static inline platform::Task<bool> (*ShowInterstitial)(std::string context) =
        [](std::string) -> platform::Task<bool> { co_return false; };
    /// How long a player is left in peace, in seconds; less than 1: ads come at no time of their own.
    static inline int (*InterstitialInterval)() = [] { return 0; };
    static inline void (*LogSubscriptionRevenue)(const std::string& product, double amount) = [](auto&, double) {};
    /// Another half dollar from ads.
    static inline void (*LogAdsMilestone)(bool isFirst) = [](bool) {};
    /// What a thousand views of the next video or interstitial would bring; nothing while there are no ads.
    using Price = std::optional<float>;
    static inline Price (*GetCurrentRVCPM)() = [] { return Price(); };
    static inline Price (*GetCurrentITTCPM)() = [] { return Price(); };
};

} // namespace game
