#pragma once

#include "ads/banner/AdViews.h"
#include "ads/native/NativeAds.h"
#include "ads/network/AdFrequency.h"
#include "ads/network/TurnLimit.h"
#include "ads/videos/LoadedAds.h"
#include "ads/videos/ShownAds.h"
#include "state/FeatureHooks.h"

namespace client {

/// Everything that advertises: starts the networks once the player has agreed, and shows one ad at a time over the
/// whole screen. Banners, rectangles and ads in parts have managers of their own here.
class AdMediationManager : public platform::Object {
public:
    /// Whether the game may go on; without ads it does.
    platform::Task<bool> Init();
    /// Experiments and remote values may be others now.
    void OnPlayerExperimentsLoaded();
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) { OnPlayerExperimentsLoaded(); }

    void Update() {
        shown->Update();
        for (const auto& loaded : {interstitials, videos}) loaded->Update();
    }
    /// The game begins anew. What is still shown has its reward all the same; all else is the next one's business.
    void TearDown();
    /// Ends once the network runs.
    platform::Task<> UntilStarted() const { return started.Wait(); }

    /// Whether an ad covers the screen, or somebody waits for one.
    bool IsBusy() const { return isBusy; }
    bool IsRewardedVideoAvailable() const;
    bool IsInterstitialReady() const { return !isBusy && interstitials->IsReady(); }
    bool IsHighCPMInterstitialReady() const { return !isBusy && interstitials->ReadyHighCpm(); }
    /// Whether a video that advertisers pay well for can be shown, or an interstitial in its place.
    bool IsHighCPMRewardedAdSlotReady() const {
        return !isBusy && (videos->ReadyHighCpm() || interstitials->ReadyHighCpm());
    }
    platform::Errand<VideoAdDisplayResult> DisplayRewardedVideo(WantedAd wanted);
    platform::Errand<VideoAdDisplayResult> DisplayVideoInterstitial(WantedAd wanted);

    /// Whether one waits that greets a player who comes back.
    bool IsAppOpenAdReady() const { return !isBusy && appOpenAds->Ready(); }
    platform::Errand<VideoAdDisplayResult> DisplayAppOpenAd();

    /// What a thousand views of the ad that was loaded last would pay, in dollars; nothing before the first.
    std::optional<float> GetCurrentITTCPM() const { return interstitials->LastCpm(); }
    std::optional<float> GetCurrentRVCPM() const { return videos->LastCpm(); }

    /// The network's own pages, as soon as it runs.
    platform::Task<void> ShowDebugger(bool aboutCreatives);

    AdFrequency frequency;
    TurnLimits turnLimits;
    const std::shared_ptr<AdSettings> settings = std::make_shared<AdSettings>();
    const std::shared_ptr<AdBids> bids = std::make_shared<AdBids>(settings);
    const std::shared_ptr<AdAdvisor> advisor = std::make_shared<AdAdvisor>(settings);
    /// The banner and the rectangles.
    const std::shared_ptr<AdViews> views = std::make_shared<AdViews>(settings, bids, advisor);
    /// Ads in parts, which the game lays out itself.
    const std::shared_ptr<NativeAds> natives = std::make_shared<NativeAds>(settings);

private:
    platform::Task<void> StartNetwork();
    void LoadRuntimeConfiguration();
    void LoadForExperiments();
    void OnAdEvent(const platform::AdEvent& event);
    /// For how many first videos of a player an interstitial may stand in.
    bool MayInterstitialStandIn() const;
    const AdPlacement* ChooseInterstitialForVideo() const;
    platform::Errand<VideoAdDisplayResult> Show(LoadedAds& from, const AdPlacement* placement, WantedAd wanted);

    const std::shared_ptr<LoadedAds> interstitials =
                                         std::make_shared<LoadedAds>(InterstitialFormat, settings, bids, advisor),
                                     videos = std::make_shared<LoadedAds>(RewardedFormat, settings, bids, advisor),
                                     appOpenAds = std::make_shared<LoadedAds>(AppOpenFormat, settings, bids, advisor);
    const std::shared_ptr<ShownAds> shown = std::make_shared<ShownAds>(settings);
    platform::Promise<> started;
    bool isBusy = false, isTornDown = false;
};

} // namespace client
