#include "ads/videos/AdMediationManager.h"

#include "ads/network/AdRecords.h"
#include "ads/videos/LateReward.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"
#include "platform/motion/Tween.h"
#include "services/reporting/AdjustManager.h"
#include "simulation/VideoReward.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Payment.h"

namespace client {

using platform::AdEvent;
using platform::AdFormat;
using platform::Devices;
using platform::Errand;
using platform::Seconds;
using platform::Task;

namespace {

const platform::Log logger("client.AdMediationManager");

/// No network takes longer, unless it has lost the ad.
constexpr Seconds patienceForBegin(15), patienceForEnd(300);
/// The reward may follow the end of the ad by a moment.
constexpr Seconds patienceForReward(.5);

std::expected<AdSettings, std::string> LoadSettings() {
    constexpr const char* platformName = "Android";
    if (const std::string& discovered = GameState::RawAdPlatformConfiguration; !discovered.empty()) {
        if (auto settings = AdSettings::Parse(discovered, platformName)) return settings;
        logger.Error("Backend ad platform config from discovery didn't parse correctly, falling back to baked config");
    }
    const auto packed = Devices::Get().store.ReadPacked("Environment/ad_configuration.json");
    if (!packed) return std::unexpected("Environment/ad_configuration.json is missing");
    return AdSettings::Parse(*packed, platformName);
}

/// Views by which the service that brought the player knows him: each once.
void CountVideo(const std::string& source, int watchedBefore, bool isInterstitial) {
    if (!ServiceLocator::Analytics) return;
    ServiceLocator::Analytics->LogAdStart(isInterstitial ? "interstitial" : "rv", source);
    CountMilestone(StatsAction::watched_rv_count);
    CountOnce(StatsAction::watched_rv_unique);
    if (watchedBefore == 4) CountOnce(StatsAction::watched_rv_5_unique);
}

} // namespace

void AddFacts(StatsProps& properties, const VideoAdDisplayResult& result) {
    properties[StatsProp::waterfall] = result.StatsPlacementName;
    if (result.ShownSuccessfully) {
        AddFacts(properties, result.AdInfo);
        properties[StatsProp::ad_unit_name] = result.UnitId;
    }
    if (result.FinishedSuccessfully) return;
    properties[StatsProp::error] = result.ShownSuccessfully ? "failed_to_finish" : "failed_to_start";
    properties[StatsProp::message] = result.ErrorMessage;
    AddFacts(properties, result.ErrorInfo);
}

// --- The start

Task<bool> AdMediationManager::Init() {
    auto loaded = LoadSettings();
    if (!loaded) {
        logger.Error("Failed to init ad mediation - {}", loaded.error());
        co_return false;
    }
    *settings = std::move(*loaded);
    settings->OnPlayerExperimentsLoaded();
    LoadRuntimeConfiguration();
    if (const auto& events = ServiceLocator::ViewEvents) events->On(*this, &AdMediationManager::OnRemoteConfigUpdated);
    const auto& compliance = ServiceLocator::Compliance;
    if (!settings->Enabled || !compliance) co_return true;
    if (co_await compliance->CanRequestAds())
        WrapErrors(StartNetwork()); // the game does not wait for it
    else                            // he may change his mind much later
        WrapErrors([](platform::Ref<AdMediationManager> self, Task<bool> given) -> Task<void> {
            co_await given;
            if (self) co_await self->StartNetwork();
        }(*this, compliance->UntilGiven()));
    co_return true;
}

void AdMediationManager::LoadRuntimeConfiguration() {
    if (GameState::RawAdConfiguration.empty()) return;
    const auto configuration = ParseJsonObject(GameState::RawAdConfiguration);
    if (!configuration) return logger.Error("Failed to parse runtime ads config {}", configuration.error());
    if (const json::object* section = SafeGetDict(*configuration, "AdFrequency")) frequency.Load(*section);
    if (const json::object* section = SafeGetDict(*configuration, "GameSpecific")) turnLimits.Load(*section);
}

Task<void> AdMediationManager::StartNetwork() {
    constexpr int metaAsProvider = 89; // in the list of ad technology providers
    if (auto& gate = Devices::Get().consent; gate.PartnerConsent(metaAsProvider) == false) gate.LimitPartnerData();
    auto& network = Devices::Get().ads;
    network.events.Add(*this, &AdMediationManager::OnAdEvent);
    if (const auto& sound = ServiceLocator::Sound) {
        network.SetMuted(sound->IsDeviceMuted());
        sound->OnDeviceMuteStateChanged.Add(*this, [](bool isMuted) { Devices::Get().ads.SetMuted(isMuted); });
    }
    const auto started =
        co_await network.Start(settings->MediationKey, std::to_string(GameState::Player->record.id()), {});
    if (!started) {
        logger.Warn("There are no ads: {}", started.error().message);
        co_return;
    }
    isStarted = true;
    bids->Start();
    advisor->Start();
    if (!settings->IronSrcAppKey.empty())
        network.StartQualityCheck(settings->IronSrcAppKey, std::to_string(GameState::Player->record.id()));
    videos->LoadFirst();
    interstitials->LoadFirst();
    LoadForExperiments();
}

void AdMediationManager::OnPlayerExperimentsLoaded() {
    settings->OnPlayerExperimentsLoaded();
    if (!isStarted) return;
    videos->LoadHighCpm();
    interstitials->LoadHighCpm();
    LoadForExperiments();
}

void AdMediationManager::LoadForExperiments() {
    if (GetExperimentVariant("app_open_ads") > 0 && !appOpenAds->Ready()) appOpenAds->LoadFirst();
    natives->PreCacheNativeAdsIfRequired();
}

const std::shared_ptr<LoadedAds>& AdMediationManager::LoadedOf(AdFormat format) const {
    return format == AdFormat::Rewarded ? videos : format == AdFormat::AppOpen ? appOpenAds : interstitials;
}

// --- What there is

bool AdMediationManager::MayInterstitialStandIn() const {
    const game::LivePlayer& player = *GameState::Player;
    return game::GetFlag(player, "watched_rv", 0) < game::GetNumFauxItt(player, GameTime::Now());
}

bool AdMediationManager::IsRewardedVideoAvailable() const {
    if (!GameState::Player || isBusy) return false;
    return videos->Ready() || interstitials->ReadyHighCpm() || (MayInterstitialStandIn() && interstitials->Ready());
}

// --- What the network tells

void AdMediationManager::OnAdEvent(const AdEvent& event) {
    if (event.format == AdFormat::Banner || event.format == AdFormat::Rectangle) return views->OnEvent(event);
    if (event.format == AdFormat::Native) return natives->OnEvent(event);
    if (event.kind == AdEvent::Loaded || event.kind == AdEvent::LoadFailed)
        LoadedOf(event.format)->OnEvent(event);
    else if (const Shown ad = FindShowing(event)) // what others still have to say does not pay for this one
        OnShowingEvent(ad, event);
}

AdMediationManager::Shown AdMediationManager::FindShowing(const AdEvent& event) const {
    const auto isMeant = [&](const Shown& ad) {
        return ad->format == event.format && ad->unit == event.unit &&
               (event.view ? ad->view == event.view : !ad->isOver);
    };
    const auto found = std::ranges::find_if(showings, isMeant);
    return found == showings.end() ? nullptr : *found;
}

void AdMediationManager::OnShowingEvent(const Shown& ad, const AdEvent& event) {
    switch (event.kind) {
    case AdEvent::Displayed:
        ad->isDisplayed = true;
        ad->info = event.info;
        ad->patienceEnds = platform::MainLoop::Get().RealTime() + patienceForEnd;
        if (ad->format != AdFormat::Rewarded) WrapErrors(Give(ad)); // has no end to wait for
        break;
    case AdEvent::RewardEarned:
        if (ad->isDisplayed) WrapErrors(Give(ad));
        break;
    case AdEvent::RevenuePaid: RecordPaid(*ad, event.info); break;
    case AdEvent::Clicked: CountClick(*ad, event.info); break;
    case AdEvent::DisplayFailed:
        ad->error = event.error;
        ad->ended.Resolve(false);
        break;
    case AdEvent::Hidden: ad->ended.Resolve(ad->isDisplayed); break;
    default: break;
    }
}

Errand<void> AdMediationManager::Give(Shown ad) {
    if (std::exchange(ad->isEarned, true)) co_return;
    const bool isLate = ad->isOver; // the game has gone on without it
    if (isLate && !CanStillGive(ad->wanted.Reward)) {
        logger.Warn("{} has reported a reward too late to give it", ad->unit);
        co_return;
    }
    ad->given = (co_await GiveVideoReward({.Reward = std::move(ad->wanted.Reward)})).Given;
    ad->earned.Resolve(true);
}

void AdMediationManager::RecordPaid(Showing& ad, const platform::AdInfo& info) const {
    if (std::exchange(ad.isPaidFor, true)) return;
    const AdPlacement* placement = settings->WithUnit(ad.unit);
    RecordPaidView({.Format = ad.format,
                    .Unit = ad.unit,
                    .StatsName = placement ? placement->NameForStats() : ad.unit,
                    .IsHighCpm = placement && placement->IsHighCpm(),
                    .Info = info,
                    .Properties = {{StatsProp::trigger, ad.wanted.Trigger}, {StatsProp::ad_id, ad.view}}});
}

void AdMediationManager::CountClick(Showing& ad, const platform::AdInfo& info) const {
    if (std::exchange(ad.isClicked, true)) return;
    const AdPlacement* placement = settings->WithUnit(ad.unit);
    StatsProps properties{{StatsProp::ad_id, ad.view},
                          {StatsProp::ad_unit_name, ad.unit},
                          {StatsProp::waterfall, placement ? placement->NameForStats() : ad.unit}};
    AddFacts(properties, info);
    Stats::Count(LoadedOf(ad.format)->Kind().clicked, std::move(properties));
}

// --- Showing one

AdMediationManager::Shown AdMediationManager::Begin(LoadedAds& from, const AdPlacement& placement, WantedAd wanted) {
    constexpr std::size_t remembered = 5; // for what the network reports late
    const auto ad = std::make_shared<Showing>();
    ad->format = from.Kind().format;
    ad->unit = placement.Unit;
    ad->wanted = std::move(wanted);
    showings.push_back(ad);
    if (showings.size() > remembered) showings.pop_front();
    from.NoteShown(placement);
    ad->view = Devices::Get().ads.Show(ad->format, ad->unit);
    ad->patienceEnds = platform::MainLoop::Get().RealTime() + patienceForBegin;
    return ad;
}

void AdMediationManager::Update() {
    if (!isBusy || showings.empty()) return;
    Showing& ad = *showings.back();
    if (ad.ended.IsResolved() || platform::MainLoop::Get().RealTime() < ad.patienceEnds) return;
    logger.Error("Nothing was heard of the ad from {} any more", ad.unit);
    ad.ended.Resolve(ad.isDisplayed);
}

Errand<VideoAdDisplayResult> AdMediationManager::Show(LoadedAds& from, const AdPlacement* placement, WantedAd wanted) {
    VideoAdDisplayResult result;
    if (!placement) placement = co_await from.LoadNow();
    if (!placement) {
        result.DidTimeOut = true;
        result.ErrorMessage = "failed_to_load_ad";
        co_return result;
    }
    result.StatsPlacementName = placement->NameForStats();
    result.UnitId = placement->Unit;
    const Shown ad = Begin(from, *placement, std::move(wanted));
    result.ShownSuccessfully = co_await ad->ended.Wait();
    if (result.ShownSuccessfully && !ad->isEarned)
        platform::CallAfter(patienceForReward, [earned = ad->earned]() mutable { earned.Resolve(false); }, true);
    if (result.ShownSuccessfully || ad->isEarned) co_await ad->earned.Wait();
    ad->isOver = true;
    from.LoadNext();
    result.ShouldReward = result.FinishedSuccessfully = ad->isEarned;
    result.AdInfo = ad->info;
    result.ErrorInfo = ad->error;
    result.Given = std::move(ad->given);
    if (!result.ShownSuccessfully)
        result.ErrorMessage = "failed_to_display";
    else if (!ad->isEarned)
        result.ErrorMessage = "closed";
    co_return result;
}

Errand<VideoAdDisplayResult> AdMediationManager::DisplayVideoInterstitial(WantedAd wanted) {
    const BusyScope busy(isBusy);
    if (!busy) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    CountMilestone(StatsAction::watched_interstitial_count);
    constexpr std::pair<int, StatsAction> views[] = {{5, StatsAction::itt_5},
                                                     {10, StatsAction::itt_10},
                                                     {18, StatsAction::itt_18},
                                                     {24, StatsAction::itt_24},
                                                     {50, StatsAction::itt_50}};
    for (const auto& [seen, milestone] : views)
        if (GameState::Player->record.player_history().forced_interstitials_seen() == seen) CountMilestone(milestone);
    co_return co_await Show(*interstitials, interstitials->Ready(), std::move(wanted));
}

Errand<VideoAdDisplayResult> AdMediationManager::DisplayAppOpenAd() {
    const BusyScope busy(isBusy);
    if (!busy) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    co_return co_await Show(*appOpenAds, appOpenAds->Ready(), {.Trigger = "app_open"});
}

Errand<VideoAdDisplayResult> AdMediationManager::DisplayRewardedVideo(WantedAd wanted) {
    const BusyScope busy(isBusy);
    if (!busy) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    const AdPlacement *video = videos->Ready(), *interstitial = interstitials->ReadyHighCpm();
    if (!interstitial && MayInterstitialStandIn()) interstitial = interstitials->Ready();
    const bool paysMore = video && interstitial && GetExperimentVariant("optimize_video_ads_cpm_01") > 0 &&
                          interstitials->Cpm(interstitial->Unit) > videos->Cpm(video->Unit);
    const bool isInterstitial = interstitial && (!video || paysMore);
    const int watchedBefore = game::GetFlag(*GameState::Player, "watched_rv", 0);
    CountVideo(wanted.Trigger, watchedBefore, isInterstitial);
    WrapErrors(Enqueue(game::CreateSetFlagCommand("watched_rv", watchedBefore + 1)));
    if (!isInterstitial) co_return co_await Show(*videos, video, std::move(wanted));
    wanted.Trigger = "ITT_AS_RV" + wanted.Trigger;
    auto result = co_await Show(*interstitials, interstitial, std::move(wanted));
    result.IsRvFauxItt = true;
    result.IsRvFauxIttHighCPM = interstitial->IsHighCpm();
    co_return result;
}

} // namespace client
