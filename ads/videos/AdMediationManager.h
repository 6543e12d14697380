#pragma once

#include "ads/banner/AdViews.h"
#include "ads/native/NativeAds.h"
#include "ads/network/AdFrequency.h"
#include "ads/network/TurnLimit.h"
#include "ads/videos/LoadedAds.h"
#include "ads/videos/ShownAds.h"
#include "state/FeatureHooks.h"

namespace client {

/// Manages all ads of the game. Shows full-screen ads itself, one at a time.
class AdMediationManager : public platform::Object {
public:
    /// Loads the settings, and starts the ad network once the player has consented. Returns false only if there are no
    /// valid settings.
    platform::Task<bool> Init();
    /// Applies changes of the player's experiments and of the remote configuration.
    void OnPlayerExperimentsLoaded();
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) { OnPlayerExperimentsLoaded(); }

    void Update() {
        fullScreenAds->Update();
        for (const auto& loadedAds : {interstitials, videos}) loadedAds->Update();
    }
    /// Removes all banner and rectangle ads. Call this before the game restarts and creates a new AdMediationManager.
    void TearDown();
    /// Completes when the ad network has started.
    platform::Task<> WaitUntilStarted() const { return started.Wait(); }

    /// Whether a full-screen ad is being shown, or is being loaded while the player waits.
    bool IsBusy() const { return isBusy; }
    bool IsRewardedVideoAvailable() const;
    bool IsInterstitialReady() const { return !isBusy && interstitials->IsReady(); }
    bool IsHighCPMInterstitialReady() const { return !isBusy && interstitials->FindReadyHighCpm(); }
    /// Whether a high-CPM video is ready. A high-CPM interstitial that can replace the video counts too.
    bool IsHighCPMRewardedAdSlotReady() const {
        return !isBusy && (videos->FindReadyHighCpm() || interstitials->FindReadyHighCpm());
    }
    platform::DetachedTask<VideoAdDisplayResult> DisplayRewardedVideo(AdDisplayRequest request);
    platform::DetachedTask<VideoAdDisplayResult> DisplayVideoInterstitial(AdDisplayRequest request);

    /// Whether an ad is ready that can be shown when the player returns to the app.
    bool IsAppOpenAdReady() const { return !isBusy && appOpenAds->FindReady(); }
    platform::DetachedTask<VideoAdDisplayResult> DisplayAppOpenAd();

    /// Returns the CPM of the interstitial that was loaded last, in dollars. None if no interstitial was loaded yet.
    std::optional<float> GetCurrentITTCPM() const { return interstitials->LastCpm(); }
    std::optional<float> GetCurrentRVCPM() const { return videos->LastCpm(); }

    /// Opens the debug screen of the ad network. If the network has not started yet, waits for that first.
    platform::Task<void> ShowDebugger(bool aboutCreatives);

    AdFrequency frequency;
    TurnLimits turnLimits;
    const std::shared_ptr<AdSettings> settings = std::make_shared<AdSettings>();
    const std::shared_ptr<AdBids> bids = std::make_shared<AdBids>(settings);
    const std::shared_ptr<AdAdvisor> advisor = std::make_shared<AdAdvisor>(settings);
    /// Shows the banner and the rectangles.
    const std::shared_ptr<AdViews> views = std::make_shared<AdViews>(settings, bids, advisor);
    /// Loads native ads, which the game draws with its own layouts.
    const std::shared_ptr<NativeAds> nativeAds = std::make_shared<NativeAds>(settings);

private:
    platform::Task<void> StartNetwork();
    void LoadRuntimeConfiguration();
    void LoadExperimentalAds();
    void OnAdEvent(const platform::AdEvent& event);
    /// Whether any interstitial may replace the next video. True only for a player's first few videos.
    bool MayInterstitialReplaceVideo() const;
    const AdPlacement* ChooseInterstitialForVideo() const;
    platform::DetachedTask<VideoAdDisplayResult> LoadAndShow(LoadedAds& ads, const AdPlacement* placement,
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
