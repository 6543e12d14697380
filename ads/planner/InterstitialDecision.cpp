#include "ads/planner/InterstitialDecision.h"

#include "ads/network/AdFrequency.h"
#include "ads/videos/AdMediationManager.h"
#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/AdOffers.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerLifecycle.h"
#include "state/PlayerStats.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "state/UniversalGameConfiguration.h"

namespace client {

using namespace std::chrono_literals;

namespace {

const platform::Log decisionLog("client.InterstitialPlanner");

const game::LivePlayer& Player() { return *GameState::Player; }
int GetVariant(ExperimentName experiment) { return GetExperimentVariant(Player(), experiment); }
platform::Seconds GetTimeSinceAppStart() { return platform::MainLoop::Get().RealTime(); }

/// Returns the time since the last interstitial. If the player has not seen any, returns the largest possible time.
platform::TimeSpan GetTimeSinceLastAd() {
    const auto& presentations = Player().record.forced_presentations();
    const auto lastPresentation = presentations.find(KnownETs::InterstitialAdEtid);
    if (lastPresentation == presentations.end() || !lastPresentation->second.has_last_forced_interstitial())
        return platform::TimeSpan::max();
    return GameTime::Now() - game::ToTime(lastPresentation->second.last_forced_interstitial());
}

bool IsSkippedByExperiment() {
    if (GetVariant(ExperimentNames::InterstitialSkip) <= 0) return false;
    decisionLog.Info("Skipping interstitial as this player was not in the variant");
    return true;
}

bool SeesAds() { return game::SeesAds(Player(), GameTime::Now()); }
bool HasUnlockedInterstitials() {
    return bool(game::CheckFeature(Player(), KnownETs::InterstitialAdEtid, GameTime::Now()));
}

/// Whether interstitials have to wait until one with a high CPM is ready. Only true in an experiment, and for players
/// for whom such an ad was loaded before.
bool ShouldWaitForHighCpm() {
    return GetVariant(ExperimentNames::HighCpmDefaultIttSkip) > 0 && game::HasEverLoadedHighCPM(Player()) &&
           !ServiceLocator::Ads->IsHighCPMInterstitialReady();
}

bool IsInstalledLongEnough(int variant) {
    const std::chrono::seconds age(game::SecondsSinceInstall(Player(), GameTime::Now()));
    return variant == 1 ? age >= 12min : variant <= 3 && age >= 25min;
}

bool DidPassAdPromptSharedChecks() {
    if (!ServiceLocator::Ads || !SeesAds() || GetVariant(ExperimentNames::NoItt01) > 0) return false;
    if (const auto* universal = game::BackendTuning(Player()))
        return game::SecondsSinceInstall(Player(), GameTime::Now()) >= universal->ITTUnlockSeconds();
    if (!HasUnlockedInterstitials() || IsSkippedByExperiment()) return false;
    if (game::GetITTBoostLevel(Player()) != 0 &&
        game::CountStartedMatches(Player()) <= game::Newcomer::MatchesWithoutAdsOrPowerUps)
        return false;
    if (const int variant = GetVariant(ExperimentNames::InterstitialFrequency07); variant > 0)
        return IsInstalledLongEnough(variant);
    if (GetVariant(ExperimentNames::InterstitialFrequency05) != 2 && !GameState::HasSubmittedTurnSinceLastAd &&
        !HighAggReady())
        return false;
    // Shows no ad if the player must watch a video before one of the next two turns anyway.
    const auto limit = ServiceLocator::Ads->turnLimits.GetRewardedTurnVideoLimit(Player(), GameTime::Now());
    return !limit.NearViewRequired;
}

// --- What is shown with an ad

InterstitialResult CreateAd(const std::string& context, std::string reason) {
    return {KnownETs::InterstitialAdEtid, context, std::move(reason)};
}

/// Adds an offer of ad-free time if one is due. A VIP offer comes before the ad, which follows only if the player
/// declines. The "tired of ads" offer comes after the ad.
InterstitialResult GetAdPromptOrVipUpsell(InterstitialResult ad) {
    for (const int offer : {KnownETs::VipAdInterstitialFeature, KnownETs::VipAdInterstitialRvFeature}) {
        if (!game::CheckFeature(Player(), offer, GameTime::Now())) continue;
        if (auto prompt = ShouldShow(offer)) {
            const std::string context = ad.Context;
            return {offer, context, std::move(prompt.Reason),
                    std::make_shared<const InterstitialResult>(std::move(ad))};
        }
    }
    if (Feature::IsUnlocked(KnownETs::FeatureTiredOfAds) && GetVariant(ExperimentNames::TiredOfAds) > 0)
        if (auto prompt = ShouldShow(KnownETs::FeatureTiredOfAds))
            ad.Nested = std::make_shared<const InterstitialResult>(
                InterstitialResult{KnownETs::FeatureTiredOfAds, ad.Context, std::move(prompt.Reason)});
    return ad;
}

/// If the player may be asked for a rating, adds that prompt before the ad.
InterstitialResult WrapRateAppIfNeeded(InterstitialResult ad) {
    if (GetVariant(ExperimentNames::StarsRating) != 0 || !game::FeatureHooks::MayAskForFirstRating()) return ad;
    const std::string context = ad.Context;
    return {KnownETs::FeatureRateApp, context, "rate_app", std::make_shared<const InterstitialResult>(std::move(ad))};
}

// --- Experiments with the frequency

MaybeInterstitial CreateAdWithUpsell(const std::string& context, std::string reason) {
    return GetAdPromptOrVipUpsell(CreateAd(context, std::move(reason)));
}

MaybeInterstitial GetAdPromptFromInterstitialAdTuning(const std::string& context) {
    auto prompt = ShouldShow(KnownETs::InterstitialAdEtid);
    if (!prompt || !ServiceLocator::Ads->IsInterstitialReady()) return {};
    return CreateAdWithUpsell(context, std::move(prompt.Reason));
}

/// Returns an interstitial for a player whose ads have a high CPM (revenue per thousand views); none for newcomers.
/// With `level` 3, does so at every opportunity, otherwise at most once a minute.
MaybeInterstitial GetCPMBasedAdPrompt(const std::string& context, int level) {
    if (game::CountStartedMatches(Player()) <= game::Newcomer::MatchesWithoutAdsOrPowerUps) return {};
    if (level == 3) return CreateAdWithUpsell(context, "High CPM push - always show");
    if (GetTimeSinceLastAd() < 1min) return {};
    return CreateAdWithUpsell(context, "Medium CPM push - show after 1 minute");
}

/// The minimum time between two interstitials in one variant of an experiment. It applies from the player's day
/// `fromDay` on, and on each day only after `played` minutes of play.
struct AdInterval {
    int variant, fromDay;
    std::chrono::minutes played;
    std::chrono::seconds cooldown;
    const char* reason;
};
constexpr AdInterval frequency07[] = {
    // If several rows apply, the last one counts.
    {1, 0, 0min, 90s, "Variant 1 - Every 1.5 min"},
    {2, 0, 0min, 3min, "Variant 2 - First 7 minutes of each day - Every 3 min"},
    {2, 0, 8min, 5min, "Variant 2 - After 7 minutes of each day - Every 5 min"},
    {3, 0, 0min, 3min, "Variant 3 -  First 3 Days, First 7 minutes of each day - Every 3 min"},
    {3, 0, 8min, 5min, "Variant 3 -  First 3 Days, After 7 minutes of each day - Every 5 min"},
    {3, 4, 0min, 2min, "Variant 3 -  After 3 Days, First 3 minutes of each day - Every 2 min"},
    {3, 4, 4min, 7min, "Variant 3 -  After 3 Days, After 3 minutes of each day - Every 7 min"},
};
constexpr AdInterval frequency09[] = {
    {1, 0, 0min, 3min, "Variant 1 - First 2 days of play - Every 3 min"},
    {1, 3, 0min, 5min, "Variant 1 - After 2 days of play - Every 5 min"},
    {2, 0, 0min, 5min, "Variant 2 - First 2 days of play - Every 5 min"},
    {2, 3, 0min, 2min, "Variant 2 - After 2 days of play - Every 2 min"},
    {3, 0, 0min, 5min, "Variant 3 - First 5 days of play - Every 5 min"},
    {3, 6, 0min, 2min, "Variant 3 - After 5 days of play - Every 2 min"},
};

MaybeInterstitial GetTimeBasedAdPrompt(const std::string& context, std::span<const AdInterval> intervals, int variant) {
    const auto played = game::PlaytimeToday(Player());
    const AdInterval* activeInterval = nullptr;
    for (const AdInterval& interval : intervals)
        if (interval.variant == variant && Player().record.dau_count() >= interval.fromDay && played >= interval.played)
            activeInterval = &interval;
    if (!activeInterval || GetTimeSinceLastAd() <= activeInterval->cooldown) return {};
    return CreateAdWithUpsell(context, activeInterval->reason);
}

// --- Modes with their own rules

struct ModeAd {
    const char *mode = "", *context = mode, *reason = mode;
    bool needsFeature = false, needsTurn = false, mayWaitForHighCpm = false;
    bool hasOwnPacing = false; // whether the mode itself limits how often it shows an ad
};
constexpr ModeAd modeAds[] = {
    {"solo_mode", "solo_mode", "solo_mode", true, false, true, true},
    {"wordly", "wordly", "wordly", true, false, true},
    {"survivor_end", "survivor_end", "survivor_end", true, false, true},
    {"themed_daily", "duel_journey_match", "Themed Daily Match", true, true, true},
    {"duel_journey_match", "duel_journey_match", "Duel Journey match", true, true, false},
    {"duel_journey_first_match", "duel_journey_match", "Duel Journey match", false, true, false},
    {"sky_quest", "sky_quest", "sky quest match", false, false, false},
};

const ModeAd* FindModeAd(std::string_view mode) {
    const auto found = std::ranges::find(modeAds, mode, &ModeAd::mode);
    return found == std::end(modeAds) ? nullptr : &*found;
}

bool IsModeAdDue(const ModeAd& ad) {
    if (!GameState::Player || !ServiceLocator::Ads || IsSkippedByExperiment() || !SeesAds()) return false;
    if ((ad.needsFeature && !HasUnlockedInterstitials()) || (ad.needsTurn && !GameState::HasSubmittedTurnSinceLastAd))
        return false;
    // The general minimum time between two interstitials applies only to modes without `hasOwnPacing`.
    return !(ad.mayWaitForHighCpm && ShouldWaitForHighCpm()) && ServiceLocator::Ads->IsInterstitialReady() &&
           (ad.hasOwnPacing || ShouldShow(KnownETs::InterstitialAdEtid));
}

} // namespace

bool HighAggReady() {
    return ServiceLocator::Ads && GameState::Player && ServiceLocator::Ads->IsHighCPMInterstitialReady() &&
           AreHighCpmAdsAggressive(Player());
}

MaybeInterstitial GetAdPrompt(const std::string& context) {
    constexpr auto startCooldown = 30s;
    if (!DidPassAdPromptSharedChecks()) return {};
    const auto& ads = *ServiceLocator::Ads;
    if (const auto* universal = game::BackendTuning(Player())) {
        const int seconds = universal->ITTFrequencySeconds();
        if (GetTimeSinceAppStart() < startCooldown || GetTimeSinceLastAd() < std::chrono::seconds(seconds)) return {};
        return CreateAd(context, fmt::format("UGC - Freq Seconds{}", seconds));
    }
    if (!ads.frequency.RunTimeFrequencyEnabled()) return GetAdPromptFromInterstitialAdTuning(context);
    if (const int level = game::GetITTBoostLevel(Player()); level >= 2) return GetCPMBasedAdPrompt(context, level);
    if (ShouldWaitForHighCpm()) return {};
    if (IsInVideoCooldown()) return {};
    if (const int variant = GetVariant(ExperimentNames::InterstitialFrequency07); variant > 0) {
        if (GetTimeSinceAppStart() < startCooldown || !ads.IsInterstitialReady()) return {};
        return GetTimeBasedAdPrompt(context, frequency07, variant);
    }
    if (const int variant = GetVariant(ExperimentNames::InterstitialFrequency09); variant > 0)
        return GetTimeBasedAdPrompt(context, frequency09, variant);
    if (!ads.frequency.ShouldShowRuntimeAd(Player(), GameTime::Now(), ads.IsHighCPMInterstitialReady())) return {};
    if (ads.IsInterstitialReady())
        return WrapRateAppIfNeeded(GetAdPromptOrVipUpsell(CreateAd(context, GetPlayerAdTuning(Player()).Describe())));
    Stats::Count(StatsAction::interstitial_not_ready_to_show, {{StatsProp::source, context}});
    return {};
}

MaybeInterstitial GetHighCpmAdPrompt(const std::string& context) {
    if (!DidPassAdPromptSharedChecks() || !ServiceLocator::Ads->IsHighCPMInterstitialReady() ||
        !ShouldShowHighCPMRuntimeAd(Player(), GameTime::Now()))
        return {};
    return InterstitialResult{KnownETs::HighCpmInterstitialAdEtid, context, GetPlayerHighCPMAdTuning().Describe()};
}

MaybeInterstitial TestForceInterstitial(const std::string& context) {
    if (GameConstants::IsReleaseBuild || GetVariant(ExperimentNames::VipAdInterstitialFrequencyDev) != 1) return {};
    return CreateAdWithUpsell(context, GetPlayerAdTuning(Player()).Describe());
}

bool IsInVideoCooldown() {
    const int variant = GetVariant(ExperimentNames::RvIttPush01);
    if ((variant != 1 && variant != 2) || !Player().record.has_ads_last_rv_timestamp()) return false;
    const auto timeSinceVideo = GameTime::Now() - game::ToTime(Player().record.ads_last_rv_timestamp());
    return timeSinceVideo <= (variant == 1 ? 3min : 6min);
}

bool HasOwnAdRules(std::string_view mode) { return FindModeAd(mode); }

MaybeInterstitial GetModeInterstitial(std::string_view mode) {
    const ModeAd* ad = FindModeAd(mode);
    if (!ad || !IsModeAdDue(*ad)) return {};
    return CreateAd(ad->context, ad->reason);
}

MaybeInterstitial GetDuelMatchInterstitialPrompt(const std::string& context, int turnCount) {
    if (!IsModeAdDue({.needsFeature = true, .needsTurn = true}) ||
        turnCount >= game::Tuning(Player()).duel_match_interstitial_turn_limit())
        return {};
    return CreateAd(context, fmt::format("duel match turn {}", turnCount));
}

} // namespace client
