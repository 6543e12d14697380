#include "ads/planner/InterstitialPlanner.h"

#include "ads/network/AdFrequency.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/Interstitial.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/reporting/AdjustManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/Features.h"
#include "ui/places/ForcedPresentations.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/UIManager.h"

namespace client {

using game::FeatureHooks;
using platform::DetachedTask;
using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr Seconds GlobalCoolDownSeconds(45);

// --- The lists

/// Special entry in a list of prompts. While the global cooldown is running, the prompts after this entry do not open.
constexpr int checkCooldown = 0;

bool AreAdsChained() { return GetExperimentVariant(ExperimentNames::AdChainWaterfall) > 0; }
bool AreAdsNotChained(const std::string&) { return !AreAdsChained(); }
bool AreAdsChainedNow(const std::string&) { return AreAdsChained(); }
bool IsAdInMiddleOfList(const std::string&) { return !AreAdsChained() && !HighAggReady(); }
bool IsBackToLobby(const std::string& context) { return context == InterstitialContext::BackToLobby; }
bool AreOfferPopupsEnabled(const std::string&) { return GetExperimentVariant(ExperimentNames::LtoPopupFrequency) > 0; }

struct PromptEntry {
    int etid;
    bool (*isIncluded)(const std::string& context) = nullptr;
    // If set, replaces the caller's context when the prompt is checked and reported to analytics. `isIncluded` always
    // receives the caller's context.
    const char* context = nullptr;
};

using namespace KnownETs;
using ContextName = const char*;
constexpr ContextName homeContext = InterstitialContext::LobbyAuto, levelContext = InterstitialContext::LevelAuto;

constexpr PromptEntry homePrompts[] = {
    {SubscriberGrantList},
    {FeatureLeagues},
    {FeatureRaceMode},
    {checkCooldown},
    {FeatureLTO, &AreOfferPopupsEnabled, levelContext},
    {FeaturePrizeWheel, nullptr, levelContext},
    {FeatureShopPrizeWheel, nullptr, levelContext},
    {FeaturePerfectDeal02},
    {LowCoinsPayerDialog},
    {LowCoinsNonPayerDialog},
    {FeatureXPromo, nullptr, levelContext},
    {FeaturePushNotifications},
    {IncentivizedFBConnectPrompt},
    {FeatureFacebookConnectPrompt},
};
constexpr PromptEntry betweenPrompts[] = {
    {SubscriberGrantList, &IsBackToLobby, homeContext},
    {FeatureLeagues, &IsBackToLobby, homeContext},
    {FeatureDailyLoginCalendar, &IsBackToLobby, homeContext},
    {checkCooldown},
    {FeatureAdFreeBundle},
    {FeatureVaravPromo},
    {FeatureAdFreeTimeUpPrompt, &IsAdInMiddleOfList},
    {InterstitialAdEtid, &IsAdInMiddleOfList},
    {FeatureGemCustomReminder, &IsBackToLobby},
    {FeatureHighCpmRVUI},
    {FeaturePrizeWheel, &AreAdsNotChained},
    {FeatureShopPrizeWheel, &AreAdsNotChained},
    {FeatureSubscriptionsRenewalInterstitial},
    {FeatureSubscriptionsInterstitial},
    {FeatureProfilePictureBundle},
    {FeatureStarterBundle02},
    {FeatureStarterBundle},
    {FeatureLTO},
    {FeatureFreecash, &IsBackToLobby},
    {FeaturePerfectDeal02},
    {LowCoinsPayerDialog},
    {LowCoinsNonPayerDialog},
    {MainDailyBonusEtid, &IsBackToLobby},
    {FeatureW2ELadder},
    {FeatureW2ELadderShort},
    {FeatureAdFreeTimeUpPrompt, &AreAdsChainedNow},
    {InterstitialAdEtid, &AreAdsChainedNow},
    {FeaturePrizeWheel, &AreAdsChainedNow},
    {FeatureShopPrizeWheel, &AreAdsChainedNow},
    {FeatureFacebookConnectPrompt},
};
constexpr PromptEntry onlyAdPrompts[] = {{checkCooldown}, {InterstitialAdEtid}};
constexpr PromptEntry startTurnPrompts[] = {{HighCpmInterstitialAdEtid}};
constexpr PromptEntry backToLobbyPrompts[] = {{checkCooldown},
                                              {InterstitialAdEtid},
                                              {FeatureSubscriptionsRenewalInterstitial},
                                              {FeatureSubscriptionsInterstitial},
                                              {FeatureStarterBundle02},
                                              {FeatureStarterBundle},
                                              {FeatureLTO}};
constexpr PromptEntry lobbyToLevelPrompts[] = {{SubscriberGrantList},
                                               {checkCooldown},
                                               {FeatureSubscriptionsRenewalInterstitial},
                                               {FeatureSubscriptionsInterstitial},
                                               {FeatureStarterBundle02},
                                               {FeatureStarterBundle},
                                               {FeatureLTO, nullptr, "lobby_to_level"}};
constexpr PromptEntry levelAutoPrompts[] = {{checkCooldown},
                                            {FeatureSubscriptionsRenewalInterstitial},
                                            {FeatureSubscriptionsInterstitial},
                                            {FeatureStarterBundle02},
                                            {FeatureStarterBundle},
                                            {FeatureLTO, nullptr, "lobby_to_level"}};

std::span<const PromptEntry> GetPromptEntries(Transition transition) {
    switch (transition) {
    case Transition::Home: return homePrompts;
    case Transition::Between: return betweenPrompts;
    case Transition::FirstMatches:
    case Transition::DuringMatch:
    case Transition::LevelOver: return onlyAdPrompts;
    case Transition::StartTurn: return startTurnPrompts;
    case Transition::BackToLobby: return backToLobbyPrompts;
    case Transition::LobbyToLevel: return lobbyToLevelPrompts;
    case Transition::LevelAuto: return levelAutoPrompts;
    case Transition::LevelClick: return {};
    }
    return {};
}

/// Whether a dialog is open. No prompt may open over a dialog.
bool IsAnyDialogOpen() { return ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen(); }

bool OnGlobalCooldown() {
    const auto lastPromptTime = PlannedPrompts::Get().lastShown;
    return lastPromptTime && !HighAggReady() &&
           platform::MainLoop::Get().RealTime() - *lastPromptTime < GlobalCoolDownSeconds;
}

MaybeInterstitial CheckPrompt(int etid, const std::string& context) {
    const PlannedPrompt* prompt = PlannedPrompts::Get().Find(etid);
    if (!prompt || !prompt->isAvailable || !prompt->isAvailable(context)) return {};
    if (!prompt->isRateLimited) return InterstitialResult{etid, context, "wanted"};
    // Unread messages of the day are shown before this prompt.
    if (IsBackToLobby(context) && HomeEntries::Get().HasBadge(HomeBadge::UnreadMessages) &&
        MayOpenPrompt(PromptKind::News))
        return {};
    auto pacingResult = ShouldShow(prompt->getRateLimitRecord ? prompt->getRateLimitRecord() : etid);
    if (!pacingResult) return {};
    return InterstitialResult{etid, context, std::move(pacingResult.Reason)};
}

MaybeInterstitial FindPromptFor(const PromptEntry& entry, const std::string& context) {
    if (entry.isIncluded && !entry.isIncluded(context)) return {};
    const std::string reportedContext = entry.context ? entry.context : context;
    if (entry.etid == InterstitialAdEtid) return GetAdPrompt(reportedContext);
    if (entry.etid == HighCpmInterstitialAdEtid) return GetHighCpmAdPrompt(reportedContext);
    return CheckPrompt(entry.etid, reportedContext);
}

// --- Showing

void LogPrompt(const InterstitialResult& planned) {
    StatsProps properties{{StatsProp::interstitial_planner_type,
                           GameState::Player->Templates().GetEntityTemplateName(planned.EntityTemplateId)},
                          {StatsProp::interstitial_planner_context, planned.Context}};
    if (const auto& ads = ServiceLocator::Ads) {
        properties[StatsProp::is_interstitial_ready] = ads->IsInterstitialReady();
        properties[StatsProp::is_highcpm_interstitial_ready] = ads->IsHighCPMInterstitialReady();
        properties[StatsProp::is_rewarded_video_ready] = ads->IsRewardedVideoAvailable();
        properties[StatsProp::is_highcpm_rewarded_video_ready] = ads->IsHighCPMRewardedAdSlotReady();
    }
    Stats::Count(StatsAction::interstitial_planner_prompt, std::move(properties));
}

void RecordInterstitialSeen(int etid) {
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(*GameState::Player, "", etid)));
}
void RecordInterstitialResult(int etid, bool wasAccepted) {
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialResultCommand(etid, wasAccepted)));
}

/// Shows a prompt, and records the player's answer unless the prompt is `Unrecorded`. Returns whether the player
/// accepted.
DetachedTask<bool> ShowAndRecord(PlannedPrompt prompt, InterstitialResult planned) {
    bool wasAccepted = false;
    try {
        wasAccepted = co_await prompt.show(planned);
    } catch (const std::exception& error) { // an error in a prompt must not stop the player from continuing
        logger.Error("{} failed: {}", planned.EntityTemplateId, error.what());
    }
    if (prompt.after != AfterPrompt::Unrecorded) RecordInterstitialResult(planned.EntityTemplateId, wasAccepted);
    co_return wasAccepted;
}

/// Offers a spin of the prize wheel after another prompt. If the player does not spin, shows an ad. Returns whether the
/// player has spun or an ad was shown.
DetachedTask<bool> DoReprompt(std::string context) {
    if (!AreAdsChained() || context == "early_att" || context == InterstitialContext::LobbyAuto) co_return false;
    if (auto wheel = CheckPrompt(FeaturePrizeWheel, context)) {
        RecordInterstitialSeen(FeaturePrizeWheel);
        if (co_await ShowAndRecord(*PlannedPrompts::Get().Find(FeaturePrizeWheel), std::move(*wheel))) co_return true;
    }
    auto ad = GetAdPrompt(context);
    if (!ad) co_return false;
    co_await DisplayPlanned(std::move(*ad));
    co_return true;
}

DetachedTask<bool> DisplayPrompt(PlannedPrompt prompt, InterstitialResult planned) {
    const std::string context = planned.Context;
    const AfterPrompt after = prompt.after;
    const bool wasAccepted = co_await ShowAndRecord(std::move(prompt), std::move(planned));
    const bool mayMoreFollow = after == AfterPrompt::More || (after == AfterPrompt::MoreIfRefused && !wasAccepted);
    co_return (mayMoreFollow && co_await DoReprompt(context)) || wasAccepted;
}

DetachedTask<bool> DisplayAd(InterstitialResult planned) {
    co_await ShowInterstitialAd(planned.Context, planned.Reason);
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("interstitial_ad");
    RecordInterstitialResult(planned.EntityTemplateId, true);
    if (planned.Nested) co_await DisplayPlanned(*planned.Nested);
    co_return true;
}

// --- Hooks for code that does not depend on ads

/// Shows the prompt or ad that is due. In game modes with their own rules for ads, shows only ads, never prompts.
DetachedTask<bool> ShowInterstitial(std::string context) {
    const auto transition = context == InterstitialContext::LiveReload ? Transition::DuringMatch : Transition::Between;
    if (!HasOwnAdRules(context)) co_return co_await ShowDuePrompt(transition, std::move(context));
    if (IsAnyDialogOpen()) co_return false;
    auto planned = GetModeInterstitial(context);
    if (!planned) co_return false;
    co_return co_await DisplayPlanned(std::move(*planned));
}

int GetInterstitialInterval() {
    if (!GameState::Player) return 0;
    const game::LivePlayer& player = *GameState::Player;
    if (ServiceLocator::Ads && ServiceLocator::Ads->frequency.RunTimeFrequencyEnabled())
        return GetPlayerAdTuning(player).Interval;
    return game::GetAdIntervalTimeSeconds(player, InterstitialAdEtid, GameTime::Now());
}

} // namespace

MaybeInterstitial FindDuePrompt(Transition transition, const std::string& context) {
    if (!GameState::Player || IsAnyDialogOpen()) return {};
    if (transition == Transition::StartTurn ? !HighAggReady() : HomeEntries::Get().isTutorialRunning()) return {};
    if (auto forced = TestForceInterstitial(context)) return forced;
    for (const PromptEntry& entry : GetPromptEntries(transition)) {
        if (entry.etid == checkCooldown) {
            if (OnGlobalCooldown()) return {};
        } else if (auto planned = FindPromptFor(entry, context)) {
            return planned;
        }
    }
    return {};
}

DetachedTask<bool> DisplayPlanned(InterstitialResult planned) {
    const int etid = planned.EntityTemplateId;
    logger.Info("Begin display interstitial {}", etid);
    LogPrompt(planned);
    PlannedPrompts::Get().lastShown = platform::MainLoop::Get().RealTime();
    RecordInterstitialSeen(etid);
    if (etid == InterstitialAdEtid || etid == HighCpmInterstitialAdEtid)
        co_return co_await DisplayAd(std::move(planned));
    if (etid == FeatureRateApp) {
        co_await game::FeatureHooks::AskForRating(true);
        if (planned.Nested) co_await DisplayPlanned(*planned.Nested);
        co_return true;
    }
    const PlannedPrompt* prompt = PlannedPrompts::Get().Find(etid);
    if (!prompt) {
        logger.Warn("Unhandled case in IntersititalPlanner Display for etid: {} name: {} - this may be a bug", etid,
                    GameState::Player->Templates().GetEntityTemplateName(etid));
        co_return false;
    }
    co_return co_await DisplayPrompt(*prompt, std::move(planned));
}

DetachedTask<bool> ShowDuePrompt(Transition transition, std::string context) {
    static bool isShowing = false; // prevents two screens from opening a prompt at the same time
    const ReentrancyGuard guard(isShowing);
    if (!guard) co_return false;
    auto planned = FindDuePrompt(transition, context.empty() ? InterstitialContext::LiveReload : context);
    if (!planned) co_return false;
    co_await DisplayPlanned(std::move(*planned));
    co_return true;
}

void RegisterPlanner(Features& features) {
    FeatureHooks::ShowInterstitial = [](std::string context) -> Task<bool> {
        co_return co_await ShowInterstitial(std::move(context));
    };
    FeatureHooks::InterstitialInterval = &GetInterstitialInterval;
    HomeEntries::Get().AddPrompt(HomePrompt::Planner, [](HomeArrival) -> Task<bool> {
        co_return co_await ShowDuePrompt(Transition::Home, InterstitialContext::LobbyAuto);
    });
}

} // namespace client
