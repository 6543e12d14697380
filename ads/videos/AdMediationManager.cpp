#include "ads/videos/AdMediationManager.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/BugSnagManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"
#include "services/reporting/AdjustManager.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/RemoteConfigurationManager.h"

#include <boost/algorithm/string.hpp>

namespace client {

using platform::AdEvent;
using platform::AdFormat;
using platform::DetachedTask;
using platform::Devices;
using platform::Task;

namespace {

std::expected<AdSettings, std::string> LoadSettings() {
    constexpr const char* platformName = "Android";
    if (const std::string& remoteConfiguration = GameState::RawAdPlatformConfiguration; !remoteConfiguration.empty()) {
        auto settings = AdSettings::Parse(remoteConfiguration, platformName);
        if (settings) return settings;
        logger.Error("Backend ad platform config from discovery didn't parse correctly, falling back to baked config: "
                     "{}",
                     settings.error());
    }
    const auto installedConfiguration = Devices::Get().store.ReadInstalledFile("Environment/ad_configuration.json");
    if (!installedConfiguration) return std::unexpected("Environment/ad_configuration.json is missing");
    return AdSettings::Parse(*installedConfiguration, platformName);
}

/// Returns the ad units that the network prepares when it starts. The remote configuration names them. If the list is
/// empty, the network prepares all ad units.
std::vector<std::string> GetUnitsToPrepare() {
    const auto& remote = ServiceLocator::RemoteConfiguration;
    std::vector<std::string> units;
    const std::string unitNames = remote ? remote->GetString("InitializeAdUnitIds") : "";
    boost::split(units, unitNames, boost::is_any_of(","));
    for (std::string& unit : units) boost::trim(unit);
    std::erase(units, "");
    return units;
}

/// Reports the video to analytics. Also reports the milestones that the player has reached, for marketing attribution.
void LogVideo(const std::string& source, int watchedBefore, bool isInterstitial) {
    if (!ServiceLocator::Analytics) return;
    ServiceLocator::Analytics->LogAdStart(isInterstitial ? "interstitial" : "rv", source);
    LogMilestone(StatsAction::watched_rv_count);
    LogMilestoneOnce(StatsAction::watched_rv_unique);
    if (watchedBefore == 4) LogMilestoneOnce(StatsAction::watched_rv_5_unique);
}

} // namespace

// --- The start

Task<bool> AdMediationManager::Init() {
    auto loadedSettings = LoadSettings();
    if (!loadedSettings) {
        logger.Error("Failed to init ad mediation - {}", loadedSettings.error());
        co_return false;
    }
    *settings = std::move(*loadedSettings);
    settings->OnPlayerExperimentsLoaded();
    LoadRuntimeConfiguration();
    if (const auto& events = ServiceLocator::ViewEvents) events->On(*this, &AdMediationManager::OnRemoteConfigUpdated);
    const auto& compliance = ServiceLocator::Compliance;
    if (!settings->Enabled || !compliance) co_return true;
    if (co_await compliance->CanRequestAds())
        WrapErrors(StartNetwork()); // not awaited, so that the game starts without delay
    else                            // the network starts when the player consents
        WrapErrors([](platform::Ref<AdMediationManager> self, Task<bool> consent) -> Task<void> {
            co_await consent;
            if (self) co_await self->StartNetwork();
        }(*this, compliance->WaitForConsent()));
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
    constexpr int partnerId = 89; // id of an ad company that needs separate consent
    auto& consent = Devices::Get().consent;
    if (consent.PartnerConsent(partnerId) == false) consent.LimitPartnerData();
    auto& network = Devices::Get().ads;
    advisor->DisableNetworkRetries();
    network.events.Add(*this, &AdMediationManager::OnAdEvent);
    if (const auto& sound = ServiceLocator::Sound) {
        network.SetMuted(sound->IsDeviceMuted());
        sound->OnDeviceMuteStateChanged.Add(*this, [](bool isMuted) { Devices::Get().ads.SetMuted(isMuted); });
    }
    network.SetVerbose(Environment::Current && Environment::Current->IsDebugEnabled());
    const std::string playerId = std::to_string(GameState::Player->record.id());
    const auto startResult = co_await network.Start(settings->MediationKey, playerId, GetUnitsToPrepare());
    if (!startResult) {
        logger.Warn("Failed to start the ad network: {}", startResult.error().message);
        co_return;
    }
    bids->Start();
    advisor->Start();
    if (!settings->IronSrcAppKey.empty()) network.StartQualityCheck(settings->IronSrcAppKey, playerId);
    videos->LoadFirst();
    interstitials->LoadFirst();
    LoadExperimentalAds();
    started.Resolve();
}

Task<void> AdMediationManager::ShowDebugger(bool aboutCreatives) {
    co_await started;
    Devices::Get().ads.ShowDebugger(aboutCreatives);
}

void AdMediationManager::OnPlayerExperimentsLoaded() {
    settings->OnPlayerExperimentsLoaded();
    if (!started.IsResolved()) return;
    videos->LoadHighCpm();
    interstitials->LoadHighCpm();
    LoadExperimentalAds();
}

void AdMediationManager::LoadExperimentalAds() {
    if (GetExperimentVariant(ExperimentNames::AppOpenAds) > 0 && !appOpenAds->FindReady()) appOpenAds->LoadFirst();
    if (GetExperimentVariant(ExperimentNames::MrecAds) > 0) views->PrepareRectangles();
    nativeAds->PreCacheNativeAdsIfRequired();
}

void AdMediationManager::TearDown() {
    isTornDown = true;
    views->TearDown();
}

void AdMediationManager::OnAdEvent(const AdEvent& event) {
    if (isTornDown) return fullScreenAds->OnEvent(event);
    switch (event.format) {
    case AdFormat::Banner:
    case AdFormat::Rectangle: return views->OnEvent(event);
    case AdFormat::Native: return nativeAds->OnEvent(event);
    default: break;
    }
    if (event.kind != AdEvent::Loaded && event.kind != AdEvent::LoadFailed) return fullScreenAds->OnEvent(event);
    for (const auto& loadedAds : {interstitials, videos, appOpenAds})
        if (loadedAds->Kind().format == event.format) loadedAds->OnEvent(event);
}

// --- Availability

bool AdMediationManager::MayInterstitialReplaceVideo() const {
    const game::LivePlayer& player = *GameState::Player;
    return game::GetFlag(player, game::Flag_WatchedRV, 0) < game::GetNumFauxItt(player, GameTime::Now());
}

bool AdMediationManager::IsRewardedVideoAvailable() const {
    if (!GameState::Player || isBusy || settings->TestNoAdFill) return false;
    // Simulated ads become available 15 seconds after the program's start.
    if (Environment::Current && Environment::Current->DoSimulatedAds())
        return platform::MainLoop::Get().RealTime() > std::chrono::seconds(15);
    return videos->FindReady() || interstitials->FindReadyHighCpm() ||
           (MayInterstitialReplaceVideo() && interstitials->FindReady());
}

/// Returns the interstitial to show instead of a rewarded video; null to show the video.
const AdPlacement* AdMediationManager::ChooseInterstitialForVideo() const {
    const AdPlacement *video = videos->FindReady(), *best = interstitials->FindReady();
    if (best && GetExperimentVariant(ExperimentNames::OptimizeVideoAdsCpm01) > 0 &&
        (!video || interstitials->GetCpm(best->Unit) > videos->GetCpm(video->Unit)))
        return best;
    if (videos->FindReadyHighCpm()) return nullptr;
    if (const AdPlacement* highCpmInterstitial = interstitials->FindReadyHighCpm()) return highCpmInterstitial;
    return MayInterstitialReplaceVideo() && interstitials->IsReady() ? best : nullptr;
}

// --- Showing an ad

DetachedTask<VideoAdDisplayResult> AdMediationManager::LoadAndShow(LoadedAds& ads, const AdPlacement* placement,
                                                                   AdDisplayRequest request) {
    AwaitedAd ad;
    if (placement)
        ad.Placement = *placement;
    else
        ad = co_await ads.LoadNow();
    if (ad.Problem)
        co_return VideoAdDisplayResult{.DidTimeOut = ad.DidTimeOut,
                                       .ErrorMessage = ad.Problem,
                                       .ViewId = request.ViewId,
                                       .StatsPlacementName = ad.Placement ? ad.Placement->NameForStats() : ""};
    ads.RecordShown(*ad.Placement);
    auto result = co_await fullScreenAds->Show(ads.Kind().format, std::move(*ad.Placement), std::move(request));
    ads.LoadNext();
    co_return result;
}

DetachedTask<VideoAdDisplayResult> AdMediationManager::DisplayVideoInterstitial(AdDisplayRequest request) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    if (ServiceLocator::BugSnag) ServiceLocator::BugSnag->LogBreadCrumb("interstitial-video-start");
    LogMilestone(StatsAction::watched_interstitial_count);
    constexpr std::pair<int, StatsAction> milestones[] = {{5, StatsAction::itt_5},
                                                          {10, StatsAction::itt_10},
                                                          {18, StatsAction::itt_18},
                                                          {24, StatsAction::itt_24},
                                                          {50, StatsAction::itt_50}};
    for (const auto& [viewCount, milestone] : milestones)
        if (GameState::Player->record.player_history().forced_interstitials_seen() == viewCount)
            LogMilestone(milestone);
    co_return co_await LoadAndShow(*interstitials, interstitials->FindReady(), std::move(request));
}

DetachedTask<VideoAdDisplayResult> AdMediationManager::DisplayAppOpenAd() {
    const ReentrancyGuard guard(isBusy);
    const AdPlacement* ad = appOpenAds->FindReady();
    if (!guard || !ad) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    co_return co_await LoadAndShow(*appOpenAds, ad, {.Trigger = "app_open"});
}

DetachedTask<VideoAdDisplayResult> AdMediationManager::DisplayRewardedVideo(AdDisplayRequest request) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    if (ServiceLocator::BugSnag) ServiceLocator::BugSnag->LogBreadCrumb("rewarded-video-start");
    const AdPlacement* interstitial = ChooseInterstitialForVideo();
    const int watchedBefore = game::GetFlag(*GameState::Player, game::Flag_WatchedRV, 0);
    LogVideo(request.Trigger, watchedBefore, interstitial);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_WatchedRV, watchedBefore + 1)));
    if (!interstitial) co_return co_await LoadAndShow(*videos, videos->FindReady(), std::move(request));
    const bool isHighCpm = interstitial->IsHighCpm();
    request.Trigger = "ITT_AS_RV" + request.Trigger;
    auto result = co_await LoadAndShow(*interstitials, interstitial, std::move(request));
    result.IsRvFauxItt = true;
    result.IsRvFauxIttHighCPM = isHighCpm;
    co_return result;
}

} // namespace client
