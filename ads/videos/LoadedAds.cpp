#include "ads/videos/LoadedAds.h"

#include "ads/network/AdRecords.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/motion/Tween.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/RemoteConfigurationManager.h"

namespace client {

using platform::AdEvent;
using platform::AdFormat;
using platform::Devices;
using platform::Seconds;

const VideoFormat InterstitialFormat{.format = AdFormat::Interstitial,
                                     .usual = "OtherInterstitial",
                                     .high = "HighCPMInterstitial",
                                     .highExperiment = "high_cpm_interstitials",
                                     .retryMaxKey = "ITTRetryMax",
                                     .category = "itt",
                                     .patience = Seconds(10),
                                     .started = StatsAction::interstitial_load_started,
                                     .startedHigh = StatsAction::interstitial_load_started_highcpm,
                                     .succeeded = StatsAction::interstitial_load_succeeded,
                                     .succeededHigh = StatsAction::interstitial_load_succeeded_highcpm,
                                     .failed = StatsAction::interstitial_load_failed,
                                     .failedHigh = StatsAction::interstitial_load_failed_highcpm,
                                     .clicked = StatsAction::interstitial_clicked};
const VideoFormat RewardedFormat{.format = AdFormat::Rewarded,
                                 .usual = "RewardedVideo",
                                 .high = "HighCPMRewardedVideo",
                                 .highExperiment = "high_cpm_rvs",
                                 .retryMaxKey = "RVRetryMax",
                                 .category = "rv",
                                 .patience = Seconds(15),
                                 .started = StatsAction::rewarded_load_started,
                                 .startedHigh = StatsAction::rewarded_load_started_highcpm,
                                 .succeeded = StatsAction::rewarded_load_succeeded,
                                 .succeededHigh = StatsAction::rewarded_load_succeeded_highcpm,
                                 .failed = StatsAction::rewarded_load_failed,
                                 .failedHigh = StatsAction::rewarded_load_failed_highcpm,
                                 .clicked = StatsAction::rewarded_clicked};
const VideoFormat AppOpenFormat{.format = AdFormat::AppOpen,
                                .usual = "AppOpen",
                                .high = "",
                                .highExperiment = "",
                                .retryMaxKey = "",
                                .category = "app_open",
                                .patience = Seconds(10),
                                .started = StatsAction::app_open_ad_load_started,
                                .succeeded = StatsAction::app_open_ad_load_succeeded,
                                .failed = StatsAction::app_open_ad_load_failed,
                                .clicked = StatsAction::app_open_ad_clicked,
                                .retries = 0};

namespace {

const platform::Log logger("client.LoadedAds");

platform::AdNetwork& Network() { return Devices::Get().ads; }

void CountBoth(bool isHigh, StatsAction action, StatsAction high, const StatsProps& properties) {
    Stats::Count(action, properties);
    if (isHigh) Stats::Count(high, properties);
}

} // namespace

bool CanAskForAds() {
    const auto& compliance = ServiceLocator::Compliance;
    return !GameState::ShouldAdRestrictDevice() && compliance &&
           compliance->MayReport() == ComplianceManager::Permission::Given;
}

void LoadedAds::LoadFirst() {
    if (const auto* usual = settings->FirstEnabled(kind.usual)) WrapErrors(Load(usual->Unit));
    LoadHighCpm();
}

void LoadedAds::LoadHighCpm() {
    const auto* high = settings->FirstEnabled(kind.high);
    if (high && GetExperimentVariant(kind.highExperiment) > 0 && !Network().IsReady(high->Unit))
        WrapErrors(Load(high->Unit));
}

void LoadedAds::LoadNext() {
    const AdPlacement* next = settings->After(lastName.empty() ? kind.usual : lastName, lastShown);
    if (next) WrapErrors(Load(next->Unit));
}

platform::Task<std::string> LoadedAds::Load(std::string unit) {
    if (!CanAskForAds()) co_return "";
    if (const std::string better = co_await advisor->Recommend(kind.format, unit); better != unit) {
        settings->Override(unit, better);
        unit = better;
    }
    const auto& remote = ServiceLocator::RemoteConfiguration;
    if (const std::string other = remote ? remote->GetString(unit + "_override") : ""; !other.empty()) {
        settings->Override(unit, other);
        unit = other;
    }
    const AdPlacement* placement = settings->WithUnit(unit);
    CountBoth(placement && placement->IsHighCpm(), kind.started, kind.startedHigh, {{StatsProp::ad_id, unit}});
    bids->Request(kind.format, unit);
    Network().Load(kind.format, unit);
    co_return unit;
}

void LoadedAds::OnEvent(const AdEvent& event) {
    const AdPlacement* placement = settings->WithUnit(event.unit);
    const bool isHigh = placement && placement->IsHighCpm();
    advisor->TellOutcome(kind.format, event.unit, event.kind == AdEvent::Loaded);
    event.kind == AdEvent::Loaded ? OnLoaded(event, isHigh) : OnFailed(event, isHigh);
}

void LoadedAds::OnLoaded(const AdEvent& event, bool isHigh) {
    const double cpm = event.info.revenue * 1000;
    cpms[event.unit] = std::isfinite(cpm) ? cpm : 0;
    lastCpm = float(cpms[event.unit]);
    failures.erase(event.unit);
    StatsProps properties{
        {StatsProp::ad_id, event.unit}, {StatsProp::value, event.info.revenue}, {StatsProp::estimated_ecpm, cpm}};
    AddFacts(properties, event.info);
    AddAverages(properties, kind.category, isHigh);
    CountBoth(isHigh, kind.succeeded, kind.succeededHigh, properties);
    if (isHigh) NoteHighCpm(true);
    if (const auto waiting = awaited.extract(event.unit)) waiting.mapped().Resolve(true);
}

/// How often there was one that pays well.
void LoadedAds::NoteHighCpm(bool isThere) const {
    const bool isRV = kind.format == AdFormat::Rewarded;
    std::vector<game::PlayerCommand> notes;
    if (isThere) notes.push_back(game::CreateLogHighCPMCommand(isRV));
    if (!isRV) notes.push_back(game::CreateLogIttQualityCommand(isThere));
    if (GameState::Player) WrapErrors(EnqueueTogether(std::move(notes)));
}

void LoadedAds::OnFailed(const AdEvent& event, bool isHigh) {
    constexpr int otherNoFill = -5001;
    logger.Warn("Failed to load an ad from {}: {}", event.unit, event.error.message);
    StatsProps properties{{StatsProp::ad_id, event.unit}};
    AddFacts(properties, event.error);
    CountBoth(isHigh, kind.failed, kind.failedHigh, properties);
    const bool isEmpty = event.error.code == AdEvent::noFill || event.error.code == otherNoFill;
    if (isHigh && isEmpty && kind.format == AdFormat::Interstitial) NoteHighCpm(false);
    if (const auto waiting = awaited.extract(event.unit)) waiting.mapped().Resolve(false);

    constexpr int mostSteadyRetries = 6;
    const int failed = ++failures[event.unit];
    const bool isSteady = GetExperimentVariant("ad_retry_linear_01") > 0;
    const auto& remote = ServiceLocator::RemoteConfiguration;
    if (failed > (isSteady ? mostSteadyRetries
                  : remote ? remote->GetInt(kind.retryMaxKey, kind.retries)
                           : kind.retries))
        return;
    WrapErrors(LoadAgain(event.unit, std::chrono::seconds(isSteady ? 30 : 1 << std::min(6, failed))));
}

platform::Task<void> LoadedAds::LoadAgain(std::string unit, std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    co_await Load(std::move(unit));
}

std::vector<const AdPlacement*> LoadedAds::All() const {
    auto all = settings->Named(kind.high);
    const auto usual = settings->Named(kind.usual);
    all.insert(all.end(), usual.begin(), usual.end());
    std::erase_if(all, [](const auto* placement) { return !Network().IsReady(placement->Unit); });
    return all;
}

const AdPlacement* LoadedAds::Ready() const {
    const auto ready = All();
    if (ready.empty()) return nullptr;
    if (GetExperimentVariant("optimize_video_ads_cpm_01") < 1) return ready[0];
    return *std::ranges::max_element(ready, {}, [this](const auto* placement) { return Cpm(placement->Unit); });
}

const AdPlacement* LoadedAds::ReadyHighCpm() const {
    for (const AdPlacement* placement : settings->Named(kind.high))
        if (Network().IsReady(placement->Unit)) return placement;
    return nullptr;
}

double LoadedAds::Cpm(const std::string& unit) const {
    const auto found = cpms.find(unit);
    return found == cpms.end() ? 0 : found->second;
}

platform::Task<const AdPlacement*> LoadedAds::LoadNow() {
    const AdPlacement* placement = settings->After(kind.usual, lastShown);
    const std::string unit = placement ? co_await Load(placement->Unit) : "";
    if (unit.empty()) co_return nullptr;
    platform::Promise<bool> loaded = awaited[unit];
    platform::CallAfter(kind.patience, [loaded]() mutable { loaded.Resolve(false); }, true);
    const bool isLoaded = co_await loaded.Wait();
    awaited.erase(unit);
    co_return isLoaded ? settings->WithUnit(unit) : nullptr;
}

} // namespace client
