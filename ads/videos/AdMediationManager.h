#pragma once

#include "ads/banner/AdViews.h"
#include "ads/native/NativeAds.h"
#include "ads/network/AdFrequency.h"
#include "ads/network/TurnLimit.h"
#include "ads/videos/LoadedAds.h"
#include "ads/videos/ShownAds.h"
#include "state/FeatureHooks.h"

namespace client {

/// Starts the ad networks once the player has consented, and shows one full-screen ad at a time. Banners, rectangles
/// and native ads have managers of their own here.
class AdMediationManager : public platform::Object {
public:
    /// Returns false only if there are no valid settings.
    platform::Task<bool> Init();
    /// Applies changed experiments and remote values.
    void OnPlayerExperimentsLoaded();
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) { OnPlayerExperimentsLoaded(); }

    void Update() {
        fullScreenAds->Update();
        for (const auto& loaded : {interstitials, videos}) loaded->Update();
    }
    /// Called when the game restarts. An ad that is still shown keeps its reward; the next manager handles everything
    /// else.
    void TearDown();
    /// Completes once the network has started.
    platform::Task<> UntilStarted() const { return started.Wait(); }

    /// Whether a full-screen ad is shown, or loads while the player waits.
    bool IsBusy() const { return isBusy; }
    bool IsRewardedVideoAvailable() const;
    bool IsInterstitialReady() const { return !isBusy && interstitials->IsReady(); }
    bool IsHighCPMInterstitialReady() const { return !isBusy && interstitials->FindReadyHighCpm(); }
    /// Whether a high-CPM video is ready, or a high-CPM interstitial in its place.
    bool IsHighCPMRewardedAdSlotReady() const {
        return !isBusy && (videos->FindReadyHighCpm() || interstitials->FindReadyHighCpm());
    }
    platform::DetachedTask<VideoAdDisplayResult> DisplayRewardedVideo(AdDisplayRequest request);
    platform::DetachedTask<VideoAdDisplayResult> DisplayVideoInterstitial(AdDisplayRequest request);

    /// Whether an ad is ready for players who return to the app.
    bool IsAppOpenAdReady() const { return !isBusy && appOpenAds->FindReady(); }
    platform::DetachedTask<VideoAdDisplayResult> DisplayAppOpenAd();

    /// The CPM of the last ad that was loaded, in dollars; empty before the first.
    std::optional<float> GetCurrentITTCPM() const { return interstitials->LastCpm(); }
    std::optional<float> GetCurrentRVCPM() const { return videos->LastCpm(); }

    /// Opens the network's own debug pages once it has started.
    platform::Task<void> ShowDebugger(bool aboutCreatives);

    AdFrequency frequency;
    TurnLimits turnLimits;
    const std::shared_ptr<AdSettings> settings = std::make_shared<AdSettings>();
    const std::shared_ptr<AdBids> bids = std::make_shared<AdBids>(settings);
    const std::shared_ptr<AdAdvisor> advisor = std::make_shared<AdAdvisor>(settings);
    /// The banner and the rectangles.
    const std::shared_ptr<AdViews> views = std::make_shared<AdViews>(settings, bids, advisor);
    /// Native ads, which the game lays out itself.
    const std::shared_ptr<NativeAds> nativeAds = std::make_shared<NativeAds>(settings);

private:
    platform::Task<void> StartNetwork();
    void LoadRuntimeConfiguration();
    void LoadForExperiments();
    void OnAdEvent(const platform::AdEvent& event);
    /// Whether any interstitial may replace this video: only for a player's first few videos.
    bool MayInterstitialReplaceVideo() const;
    const AdPlacement* ChooseInterstitialForVideo() const;
    platform::DetachedTask<VideoAdDisplayResult> Show(LoadedAds& ads, const AdPlacement* placement,
                                                      AdDisplayRequest request);

    const std::shared_ptr<LoadedAds> interstitials =
                                         std::make_shared<LoadedAds>(InterstitialFormat, settings, bids, advisor),
                                     videos = std::make_shared<LoadedAds>(RewardedFormat, settings, bids, advisor),
                                     appOpenAds = std::make_shared<LoadedAds>(AppOpenFormat, settings, bids, advisor);
    const std::shared_ptr<ShownAds> fullScreenAds = std::make_shared<ShownAds>(settings);
    platform::Promise<> started;
    bool isBusy = false, isTornDown = false;
};

} // namespace client
