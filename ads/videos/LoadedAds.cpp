#include "ads/videos/LoadedAds.h"

#include "ads/network/AdRecords.h"
#include "ads/network/Network.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/RemoteConfigurationManager.h"

namespace client {

using platform::AdEvent;
using platform::AdFormat;
using platform::Devices;

const VideoFormat InterstitialFormat{.format = AdFormat::Interstitial,
                                     .name = "interstitial",
                                     .defaultPlacement = "OtherInterstitial",
                                     .highCpmPlacement = "HighCPMInterstitial",
                                     .highCpmExperiment = ExperimentNames::HighCpmInterstitials,
                                     .retryMaxKey = "ITTRetryMax",
                                     .category = "itt",
                                     .loadTimeout = std::chrono::seconds(10),
                                     .failedToLoad = "ad_failed_to_start",
                                     .timedOut = "timed_out_loading_interstitial",
                                     .started = StatsAction::interstitial_load_started,
                                     .startedHighCpm = StatsAction::interstitial_load_started_highcpm,
                                     .succeeded = StatsAction::interstitial_load_succeeded,
                                     .succeededHighCpm = StatsAction::interstitial_load_succeeded_highcpm,
                                     .failed = StatsAction::interstitial_load_failed,
                                     .failedHighCpm = StatsAction::interstitial_load_failed_highcpm};
const VideoFormat RewardedFormat{.format = AdFormat::Rewarded,
                                 .name = "rewarded",
                                 .defaultPlacement = "RewardedVideo",
                                 .highCpmPlacement = "HighCPMRewardedVideo",
                                 .highCpmExperiment = ExperimentNames::HighCpmRvs,
                                 .retryMaxKey = "RVRetryMax",
                                 .category = "rv",
                                 .loadTimeout = std::chrono::seconds(15),
                                 .failedToLoad = "failed_to_load_ad",
                                 .timedOut = "timed_out",
                                 .started = StatsAction::rewarded_load_started,
                                 .startedHighCpm = StatsAction::rewarded_load_started_highcpm,
                                 .succeeded = StatsAction::rewarded_load_succeeded,
                                 .succeededHighCpm = StatsAction::rewarded_load_succeeded_highcpm,
                                 .failed = StatsAction::rewarded_load_failed,
                                 .failedHighCpm = StatsAction::rewarded_load_failed_highcpm};
const VideoFormat AppOpenFormat{.format = AdFormat::AppOpen,
                                .name = "app open",
                                .defaultPlacement = "AppOpen",
                                .highCpmPlacement = "",
                                .highCpmExperiment = {},
                                .retryMaxKey = "",
                                .category = "app_open",
                                .started = StatsAction::app_open_ad_load_started,
                                .succeeded = StatsAction::app_open_ad_load_succeeded,
                                .failed = StatsAction::app_open_ad_load_failed};

namespace {

/// Delay before the next attempt to load an ad after all retries have failed.
constexpr platform::Seconds cooldownAfterFailures(300);

void CountLoadEvent(bool isHighCpm, StatsAction action, StatsAction highCpmAction, const StatsProps& properties) {
    Stats::Count(action, properties);
    if (isHighCpm) Stats::Count(highCpmAction, properties);
}

} // namespace

void LoadedAds::LoadFirst() {
    if (const auto* defaultPlacement = settings->FindFirstEnabled(kind.defaultPlacement))
        WrapErrors(Load(defaultPlacement->Unit));
    else
        logger.Error("failed to find enabled {} placement for {}", kind.name, kind.defaultPlacement);
    LoadHighCpm();
}

void LoadedAds::LoadHighCpm() {
    if (GetExperimentVariant(kind.highCpmExperiment) <= 0) return;
    const auto* highCpmPlacement = settings->FindFirstEnabled(kind.highCpmPlacement);
    if (highCpmPlacement && !Network().IsReady(highCpmPlacement->Unit)) WrapErrors(Load(highCpmPlacement->Unit));
}

const AdPlacement* LoadedAds::FindNextPlacement(const std::string& name) const {
    const auto lastUnit = lastShownUnits.find(name);
    return lastUnit == lastShownUnits.end() ? settings->FindFirstEnabled(kind.defaultPlacement)
                                            : settings->Next(name, lastUnit->second);
}

void LoadedAds::RecordShown(const AdPlacement& placement) {
    lastShownPlacement = placement.FriendlyName;
    lastShownUnits[lastShownPlacement] = placement.Unit;
}

void LoadedAds::LoadNext() {
    if (const AdPlacement* next = FindNextPlacement(lastShownPlacement)) WrapErrors(Load(next->Unit));
}

platform::Task<std::string> LoadedAds::Load(std::string unit, bool isAwaited) {
    if (!MayRequestAds()) co_return "";
    if (kind.format != AdFormat::AppOpen) // AdAdvisor, which recommends ad units, does not support app-open ads
        if (const std::string recommendedUnit = co_await advisor->Recommend(kind.format, unit);
            recommendedUnit != unit) {
            settings->AddOverride(unit, recommendedUnit, true);
            unit = recommendedUnit;
        }
    if (!MayRequestAds()) co_return ""; // the player has withdrawn consent in the meantime
    const auto& remote = ServiceLocator::RemoteConfiguration;
    if (const std::string overrideUnit = remote ? remote->GetString(unit + "_override") : ""; !overrideUnit.empty()) {
        settings->AddOverride(unit, overrideUnit);
        unit = overrideUnit;
    }
    const AdPlacement* placement = settings->FindByUnit(unit);
    CountLoadEvent(placement && placement->IsHighCpm(), kind.started, kind.startedHighCpm, {{StatsProp::ad_id, unit}});
    bids->Request(kind.format, unit);
    if (isAwaited) awaitedLoads.try_emplace(unit);
    Network().Load(kind.format, unit);
    co_return unit;
}

void LoadedAds::OnEvent(const AdEvent& event) {
    const AdPlacement* placement = settings->FindByUnit(event.unit);
    const bool isHighCpm = placement && placement->IsHighCpm(), isLoaded = event.kind == AdEvent::Loaded;
    advisor->ReportOutcome(kind.format, event.unit, isLoaded);
    isLoaded ? OnLoaded(event, isHighCpm) : OnFailed(event, isHighCpm);
    if (const auto awaitedLoad = awaitedLoads.extract(event.unit)) awaitedLoad.mapped().Resolve();
}

void LoadedAds::OnLoaded(const AdEvent& event, bool isHighCpm) {
    const double cpm = event.info.revenue * 1000;
    cpms[event.unit] = std::isfinite(cpm) ? cpm : 0;
    lastCpm = float(cpms[event.unit]);
    failedAttempts.erase(event.unit);
    StatsProps properties{{StatsProp::ad_id, event.unit},
                          {StatsProp::ad_unit_name, event.unit},
                          {StatsProp::value, event.info.revenue},
                          {StatsProp::estimated_ecpm, cpm}};
    AddProperties(properties, event.info);
    AddAverageCpms(properties, kind.category, isHighCpm);
    CountLoadEvent(isHighCpm, kind.succeeded, kind.succeededHighCpm, properties);
    if (isHighCpm) RecordHighCpm(true);
}

/// Records whether a high-CPM ad could be loaded.
void LoadedAds::RecordHighCpm(bool wasLoaded) const {
    const bool isRV = kind.format == AdFormat::Rewarded;
    std::vector<game::PlayerCommand> commands;
    if (wasLoaded) commands.push_back(game::CreateLogHighCPMCommand(isRV));
    if (!isRV) commands.push_back(game::CreateLogIttQualityCommand(wasLoaded));
    if (GameState::Player) WrapErrors(EnqueueTogether(std::move(commands)));
}

void LoadedAds::OnFailed(const AdEvent& event, bool isHighCpm) {
    constexpr int otherNoFill = -5001, maxLinearRetries = 6;
    logger.Error("Failed to load {} ad adUnitId: {} errorCode: {} errorInfo: {}", kind.name, event.unit,
                 event.error.code, event.error.message);
    CountLoadEvent(isHighCpm, kind.failed, kind.failedHighCpm, DescribeFailedLoad(event.unit, event.error));
    const bool isNoFill = event.error.code == AdEvent::noFill || event.error.code == otherNoFill;
    if (isHighCpm && isNoFill && kind.format == AdFormat::Interstitial) RecordHighCpm(false);

    const std::string_view key = kind.retryMaxKey;
    if (key.empty()) return;
    const int attemptCount = ++failedAttempts[event.unit];
    const bool isLinearRetry = GetExperimentVariant(ExperimentNames::AdRetryLinear01) > 0;
    const auto& remote = ServiceLocator::RemoteConfiguration;
    const int maxRetries = isLinearRetry ? maxLinearRetries : remote ? remote->GetInt(kind.retryMaxKey, 1) : 1;
    if (attemptCount <= maxRetries)
        WrapErrors(LoadAfter(event.unit, std::chrono::seconds(isLinearRetry ? 30 : 1 << std::min(6, attemptCount))));
    else
        retryAt = platform::MainLoop::Get().RealTime() + cooldownAfterFailures;
}

void LoadedAds::Update() {
    if (!retryAt || platform::MainLoop::Get().RealTime() < *retryAt) return;
    retryAt.reset();
    failedAttempts.clear();
    if (!FindReady()) LoadFirst();
}

platform::Task<void> LoadedAds::LoadAfter(std::string unit, std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    co_await Load(std::move(unit));
}

const AdPlacement* LoadedAds::FindReady() const {
    auto ready = settings->FindByName(kind.highCpmPlacement);
    std::ranges::copy(settings->FindByName(kind.defaultPlacement), std::back_inserter(ready));
    std::erase_if(ready, [](const auto* placement) { return !Network().IsReady(placement->Unit); });
    if (ready.empty()) return nullptr;
    if (GetExperimentVariant(ExperimentNames::OptimizeVideoAdsCpm01) < 1) return ready[0];
    return *std::ranges::max_element(ready, {}, [this](const auto* placement) { return GetCpm(placement->Unit); });
}

const AdPlacement* LoadedAds::FindReadyHighCpm() const {
    if (settings->TestNoHighCpmAdFill) return nullptr;
    for (const AdPlacement* placement : settings->FindByName(kind.highCpmPlacement))
        if (Network().IsReady(placement->Unit)) return placement;
    return nullptr;
}

double LoadedAds::GetCpm(const std::string& unit) const {
    const auto found = cpms.find(unit);
    return found == cpms.end() ? 0 : found->second;
}

platform::DetachedTask<AwaitedAd> LoadedAds::LoadNow() {
    AwaitedAd ad;
    if (const AdPlacement* next = FindNextPlacement(kind.defaultPlacement)) ad.Placement = *next;
    if (!ad.Placement) {
        logger.Error("Can't show an ad, no {} placements exist", kind.name);
        ad.Problem = "no_placements";
        co_return ad;
    }
    const std::string unit = co_await Load(ad.Placement->Unit, true);
    if (const AdPlacement* overridePlacement = settings->FindByUnit(unit)) ad.Placement = *overridePlacement;
    // There is no entry if loading has already ended.
    if (const auto awaitedLoad = awaitedLoads.find(unit); awaitedLoad != awaitedLoads.end())
        ad.DidTimeOut = !co_await platform::EndsWithin(awaitedLoad->second.Wait(), kind.loadTimeout);
    awaitedLoads.erase(unit);
    if (Network().IsReady(unit)) co_return ad;
    ad.Problem = ad.DidTimeOut ? kind.timedOut : kind.failedToLoad;
    logger.Error("There was no ad from {}: {}", ad.Placement->Unit, ad.Problem);
    co_return ad;
}

} // namespace client
