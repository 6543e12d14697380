#include "ads/videos/AdMediationManager.h"

#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/motion/Tween.h"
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
using platform::Task;
using namespace std::chrono_literals;

namespace {

const platform::Log logger("client.AdMediationManager");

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

} // namespace

Task<bool> AdMediationManager::Init() {
    auto loaded = LoadSettings();
    if (!loaded) {
        logger.Error("Failed to init ad mediation - {}", loaded.error());
        co_return false;
    }
    *settings = std::move(*loaded);
    settings->OnPlayerExperimentsLoaded();
    const auto& compliance = ServiceLocator::Compliance;
    if (!settings->Enabled || !compliance || !co_await compliance->CanRequestAds()) co_return true;
    auto& network = Devices::Get().ads;
    network.events.Add(*this, &AdMediationManager::OnAdEvent);
    const auto started =
        co_await network.Start(settings->MediationKey, std::to_string(GameState::Player->record.id()), {});
    if (!started) {
        logger.Warn("There are no ads: {}", started.error().message);
        co_return true;
    }
    videos->LoadFirst();
    interstitials->LoadFirst();
    co_return true;
}

bool AdMediationManager::MayInterstitialStandIn() const {
    const game::LivePlayer& player = *GameState::Player;
    return game::GetFlag(player, "watched_rv", 0) < game::GetNumFauxItt(player, GameTime::Now());
}

bool AdMediationManager::IsRewardedVideoAvailable() const {
    if (!GameState::Player || isBusy) return false;
    return videos->Ready() || interstitials->ReadyHighCpm() || (MayInterstitialStandIn() && interstitials->Ready());
}

void AdMediationManager::OnAdEvent(const AdEvent& event) {
    LoadedAds& loaded = event.format == AdFormat::Rewarded ? *videos : *interstitials;
    if (event.kind == AdEvent::Loaded || event.kind == AdEvent::LoadFailed) {
        if (event.format == AdFormat::Rewarded || event.format == AdFormat::Interstitial) loaded.OnEvent(event);
        return;
    }
    // What another ad still has to say does not pay for this one.
    if (!showing || event.unit != showing->unit || event.format != showing->format) return;
    switch (event.kind) {
    case AdEvent::Displayed:
        showing->isDisplayed = true;
        showing->info = event.info;
        if (showing->format == AdFormat::Interstitial) WrapErrors(Give(showing)); // has no end to wait for
        break;
    case AdEvent::RewardEarned:
        if (showing->isDisplayed) WrapErrors(Give(showing));
        break;
    case AdEvent::RevenuePaid: CountRevenue(*showing); break;
    case AdEvent::DisplayFailed:
        showing->error = event.error;
        showing->ended.Resolve(false);
        break;
    case AdEvent::Hidden: showing->ended.Resolve(showing->isDisplayed); break;
    default: break;
    }
}

Errand<void> AdMediationManager::Give(std::shared_ptr<Showing> ad) {
    if (std::exchange(ad->isEarned, true)) co_return;
    ad->given = (co_await GiveVideoReward({.Reward = std::move(ad->reward)})).Given;
    ad->earned.Resolve(true);
}

void AdMediationManager::CountRevenue(Showing& ad) {
    constexpr double mostForOneView = 10; // dollars
    if (std::exchange(ad.isPaidFor, true)) return;
    const double revenue = ad.info.revenue;
    if (!std::isfinite(revenue) || revenue <= 0 || revenue > mostForOneView)
        return logger.Warn("{} has paid {}, which nobody pays", ad.unit, revenue);
    const AdPlacement* placement = settings->WithUnit(ad.unit);
    game::RecordAdRevenue(*GameState::Player, ad.format == AdFormat::Rewarded ? "rv" : "itt", float(revenue * 1000),
                          GameTime::Now(), placement && placement->IsHighCpm());
    game::TrackAdsRevenue(*GameState::Player, revenue);
}

Errand<VideoAdDisplayResult> AdMediationManager::Show(LoadedAds& from, const AdPlacement* placement,
                                                      std::vector<game::PlayerCommand> reward) {
    VideoAdDisplayResult result;
    if (!placement) placement = co_await from.LoadNow();
    if (!placement) {
        result.DidTimeOut = true;
        result.ErrorMessage = "failed_to_load_ad";
        co_return result;
    }
    const auto ad = std::make_shared<Showing>();
    ad->format = &from == videos.get() ? AdFormat::Rewarded : AdFormat::Interstitial;
    ad->unit = placement->Unit;
    ad->reward = std::move(reward);
    result.StatsPlacementName = placement->NameForStats();
    from.NoteShown(*placement);
    showing = ad;
    Devices::Get().ads.Show(ad->format, ad->unit);
    result.ShownSuccessfully = co_await ad->ended.Wait();
    if (result.ShownSuccessfully && !ad->isEarned) { // the reward may follow the end by a moment
        platform::CallAfter(platform::Seconds(.5), [earned = ad->earned]() mutable { earned.Resolve(false); }, true);
        co_await ad->earned.Wait();
    } else if (ad->isEarned) {
        co_await ad->earned.Wait();
    }
    showing.reset();
    from.LoadNext();
    result.ShouldReward = result.FinishedSuccessfully = ad->isEarned;
    result.AdInfo = ad->info;
    result.Given = std::move(ad->given);
    if (!result.ShownSuccessfully)
        result.ErrorMessage = "failed_to_display";
    else if (!ad->isEarned)
        result.ErrorMessage = "closed";
    co_return result;
}

Errand<VideoAdDisplayResult> AdMediationManager::DisplayVideoInterstitial(std::vector<game::PlayerCommand> reward) {
    const BusyScope busy(isBusy);
    if (!busy) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    co_return co_await Show(*interstitials, interstitials->Ready(), std::move(reward));
}

Errand<VideoAdDisplayResult> AdMediationManager::DisplayRewardedVideo(std::vector<game::PlayerCommand> reward) {
    const BusyScope busy(isBusy);
    if (!busy) co_return VideoAdDisplayResult{.ErrorMessage = "busy"};
    const AdPlacement *video = videos->Ready(), *interstitial = interstitials->ReadyHighCpm();
    if (!interstitial && MayInterstitialStandIn()) interstitial = interstitials->Ready();
    const bool paysMore = video && interstitial && GetExperimentVariant("optimize_video_ads_cpm_01") > 0 &&
                          interstitials->Cpm(interstitial->Unit) > videos->Cpm(video->Unit);
    WrapErrors(
        Enqueue(game::CreateSetFlagCommand("watched_rv", game::GetFlag(*GameState::Player, "watched_rv", 0) + 1)));
    if (!interstitial || (video && !paysMore)) co_return co_await Show(*videos, video, std::move(reward));
    auto result = co_await Show(*interstitials, interstitial, std::move(reward));
    result.IsRvFauxItt = true;
    result.IsRvFauxIttHighCPM = interstitial->IsHighCpm();
    co_return result;
}

} // namespace client
