// Developer tools for ads. They show which ads are loaded, what they pay, and how often prompts open.
#include "ads/offers/AdOffers.h"
#include "ads/offers/TrackingPrompts.h"
#include "ads/planner/InterstitialPlanner.h"
#include "ads/videos/AdMediationManager.h"
#include "analytics/AnalyticsManager.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "devtools/DeveloperDialog.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/PuzzleDates.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using game::FeatureHooks;
using ButtonGroup = DeveloperTools::ButtonGroup;

constexpr int priceStep = 10; // step by which the buttons change the CPM, in dollars

/// Overrides the CPM that FeatureHooks returns for the last loaded ad.
struct PriceOverride {
    FeatureHooks::Cpm (*&hook)();
    FeatureHooks::Cpm (*const overriddenPrice)();
    FeatureHooks::Cpm (*const reportedPrice)() = hook;
    int dollars = 0; // 0 if the CPM is not overridden

    void ChangeBy(int step) {
        dollars = std::max(0, dollars + step);
        hook = dollars ? overriddenPrice : reportedPrice;
    }
};
PriceOverride& GetInterstitialPriceOverride() {
    static PriceOverride price{FeatureHooks::GetCurrentITTCPM,
                               [] { return FeatureHooks::Cpm(float(GetInterstitialPriceOverride().dollars)); }};
    return price;
}
PriceOverride& GetVideoPriceOverride() {
    static PriceOverride price{FeatureHooks::GetCurrentRVCPM,
                               [] { return FeatureHooks::Cpm(float(GetVideoPriceOverride().dollars)); }};
    return price;
}

std::string& GetLastTestResult() {
    static std::string result;
    return result;
}

platform::DetachedTask<void> PlayTestAd(bool isForReward) {
    const auto ads = ServiceLocator::Ads;
    const AdDisplayRequest request{.Trigger = "AdsTestDialog"};
    const VideoAdDisplayResult result =
        isForReward ? co_await ads->DisplayRewardedVideo(request) : co_await ads->DisplayVideoInterstitial(request);
    GetLastTestResult() =
        fmt::format("Shown: {}, finished: {}, timed out: {}, rewarded: {} {}", result.ShownSuccessfully,
                    result.FinishedSuccessfully, result.DidTimeOut, result.ShouldReward, result.ErrorMessage);
}

std::string PriceText(FeatureHooks::Cpm price) { return price ? fmt::format("${} cpm", *price) : "no price"; }

DeveloperRow CreatePriceRow(const char* name, PriceOverride& price) {
    return {fmt::format("{}: {}", name, price.dollars ? fmt::format("${}", price.dollars) : "not overridden"),
            {{"-10", [&price] { price.ChangeBy(-priceStep); }}, {"+10", [&price] { price.ChangeBy(priceStep); }}}};
}

/// Describes the player's ad quality score, and also sends it to analytics.
std::string DescribeAndReportQuality() {
    const int score = GameState::Player->record.itt_quality_score();
    const char* quality = score < 10 ? "low" : score < 60 ? "medium" : "high";
    ServiceLocator::Analytics->SetPlayerProperty("user_quality", quality);
    ServiceLocator::Analytics->SetPlayerProperty("user_quality_rating", score);
    return fmt::format("user_quality:{}, user_quality_rating:{}", quality, score);
}

/// Describes how often the player sees interstitials.
std::string DescribeInterstitialFrequency() {
    constexpr const char* levels[] = {"low", "medium", "high"};
    const AdFrequency& frequency = ServiceLocator::Ads->frequency;
    const game::LivePlayer& player = *GameState::Player;
    return fmt::format("Pace {}: {}\nEngagement {}, progression {}",
                       frequency.RunTimeFrequencyEnabled() ? "from the service" : "from the content, defaults",
                       GetPlayerAdTuning(player).Describe(), levels[int(frequency.GetEngagementLevel(player.record))],
                       levels[int(frequency.GetProgressionLevel(player.record))]);
}

std::vector<DeveloperRow> CreateAdsPage() {
    const auto& ads = ServiceLocator::Ads;
    if (!ads) return {{"There are no ads.", {}}};
    return {{fmt::format("Is Interstitial ready?: {} ({})\nIs RV ready?: {} ({})\nIs Native ready?: {}\nIs High CPM "
                         "RV ready?: {}\nIs High CPM ITT ready?: {}",
                         ads->IsInterstitialReady(), PriceText(FeatureHooks::GetCurrentITTCPM()),
                         ads->IsRewardedVideoAvailable(), PriceText(FeatureHooks::GetCurrentRVCPM()),
                         ads->nativeAds->IsUnshownNativeAdReady("NativeStartTurn"), ads->IsHighCPMRewardedAdSlotReady(),
                         ads->IsHighCPMInterstitialReady()),
             {{"Play interstitial", [] { WrapErrors(PlayTestAd(false)); }},
              {"Play video", [] { WrapErrors(PlayTestAd(true)); }}}},
            {GetLastTestResult(), {}},
            CreatePriceRow("Interstitial CPM", GetInterstitialPriceOverride()),
            CreatePriceRow("Video CPM", GetVideoPriceOverride()),
            {"Debug pages of the ad network",
             {{"Mediation", [] { WrapErrors(ServiceLocator::Ads->ShowDebugger(false)); }},
              {"Creatives", [] { WrapErrors(ServiceLocator::Ads->ShowDebugger(true)); }}}},
            {DescribeInterstitialFrequency(), {}},
            {DescribeAndReportQuality(), {}},
            {fmt::format("The network sends test ads: {}", Environment::Current->AdTestMode()),
             {{"Change", [] { Environment::Current->ToggleAdTestModeOverride(); }}}},
            {fmt::format("Ad advisor is enabled: {}", ads->advisor->IsEnabled()), {}},
            {"", {{"Set install date a week back", [] { RunAction("InstalledAWeekAgo"); }}}}};
}

std::vector<DeveloperRow> CreateVideoBeforeTurnPage() {
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    std::vector<DeveloperRow> rows{
        {fmt::format("Experiment is {}", GetExperimentVariant(ExperimentNames::RvBeforeTurn) ? "on" : "off"), {}},
        {fmt::format("High CPM Ad available: {}",
                     ServiceLocator::Ads && ServiceLocator::Ads->IsHighCPMRewardedAdSlotReady()),
         {}}};
    const game::RvBeforeTurnOption* option = game::GetRvBeforeTurnTuning(player, now);
    if (!option) {
        rows.push_back({"No option applies to this player.", {}});
        return rows;
    }
    const auto& days = player.record.rv_before_turn_per_day();
    const auto today = days.find(game::LocalDayNumber(now));
    rows.push_back({fmt::format("Daily Cap: {} / {}\nSurface Chance: {}%", today == days.end() ? 0 : today->second,
                                option->limit_per_day(), option->surface_chance_percent()),
                    {}});
    return rows;
}

/// Shows the prompt that is due. First closes all dialogs, since the planner opens no prompt over a dialog.
platform::DetachedTask<void> CloseDialogsAndShowPrompt() {
    co_await platform::EndOfFrame();
    ServiceLocator::UI->CloseAllDialogs();
    PlannedPrompts::Get().lastShown.reset();
    co_await ShowDuePrompt(Transition::Between, InterstitialContext::BackToLobby);
}

const DeveloperTools adTools([](DeveloperTools& tools) {
    tools.Action("InstalledAWeekAgo", [](const auto&, game::CommandScope& scope) {
        auto& installDate = *scope.player.record.mutable_install_date();
        const auto weekAgo = scope.now - std::chrono::days(7);
        if (game::ToTime(installDate) > weekAgo) installDate = game::ToTimestamp(weekAgo);
    });
    tools.Action("ResetAdPacing", [](const auto&, game::CommandScope& scope) {
        game::Player& record = scope.player.record;
        for (const int etid : {KnownETs::VipAdInterstitialRvFeature, KnownETs::InterstitialAdEtid})
            record.mutable_forced_presentations()->erase(etid);
        record.clear_ads_last_forced_timestamp();
        record.clear_highcpm_ads_last_forced_timestamp();
        record.clear_ads_last_rv_timestamp();
        for (const char* timer : {"sale_popups", "offers_and_ads", "unasked"})
            record.mutable_client_timers()->erase(fmt::format("AdTunSC_{}", timer));
    });
    tools.Button(
        "Low Coins Offer",
        [] {
            for (const int etid : {KnownETs::LowCoinsPayerDialog, KnownETs::LowCoinsNonPayerDialog})
                if (const PlannedPrompt* offer = PlannedPrompts::Get().Find(etid);
                    offer && offer->isAvailable(InterstitialContext::BackToLobby))
                    return WrapErrors(
                        DisplayPlanned({etid, InterstitialContext::BackToLobby, InterstitialContext::BackToLobby}));
        },
        ButtonGroup::Rare);
    tools.Button(
        "Ad Prompt",
        [] {
            RunAction("ResetAdPacing");
            GameState::HasSubmittedTurnSinceLastAd = true;
            WrapErrors(CloseDialogsAndShowPrompt());
        },
        ButtonGroup::Rare);
    tools.Page("Test Ads", &CreateAdsPage, ButtonGroup::Common);
    tools.Page("RV Before Turn", &CreateVideoBeforeTurnPage, ButtonGroup::Rare);
    tools.Button("W2E Prompt", [] { WrapErrors(DisplayW2EPrompt()); }, ButtonGroup::Rare);
    tools.Button("ATT Reminder", [] { WrapErrors(DisplayAttReminder()); }, ButtonGroup::Rare);
    tools.Button("Toggle Ad Fill", [] {
        if (ServiceLocator::Ads) ServiceLocator::Ads->settings->TestNoAdFill ^= true;
    });
    tools.Button("Disable High CPM", [] {
        if (ServiceLocator::Ads) ServiceLocator::Ads->settings->TestNoHighCpmAdFill = true;
    });
});

} // namespace
} // namespace client
