#pragma once

#include "ads/banner/AdViews.h"
#include "ads/native/NativeAds.h"
#include "ads/network/AdFrequency.h"
#include "ads/network/TurnLimit.h"
#include "ads/videos/LoadedAds.h"
#include "state/FeatureHooks.h"

namespace client {

/// What became of one ad that covered the screen.
struct VideoAdDisplayResult {
    bool ShownSuccessfully = false, FinishedSuccessfully = false, DidTimeOut = false;
    bool ShouldReward = false;                            // and Given was given
    bool IsRvFauxItt = false, IsRvFauxIttHighCPM = false; // an interstitial stood in for the video
    std::string ErrorMessage, StatsPlacementName, UnitId;
    platform::AdInfo AdInfo;
    platform::DeviceError ErrorInfo;
    std::vector<game::PlayerCommandResult> Given;
};
/// For analytics.
void AddFacts(StatsProps& properties, const VideoAdDisplayResult& result);

/// What the player watches an ad for, and what called for it.
struct WantedAd {
    std::string Trigger;
    std::vector<game::PlayerCommand> Reward = {};
};

/// Loads ads ahead and shows one at a time. What the player earns with one is given and saved in the moment in which
/// the network says so, wherever the game is by then.
class AdMediationManager : public platform::Object {
public:
    /// Whether the game may go on; without ads it does.
    platform::Task<bool> Init();
    /// Every frame: an ad that the network has lost does not hold up the game.
    void Update();
    /// Experiments and remote values may be others now.
    void OnPlayerExperimentsLoaded();
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&) { OnPlayerExperimentsLoaded(); }

    bool IsRewardedVideoAvailable() const;
    bool IsInterstitialReady() const { return !isBusy && interstitials->Ready(); }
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
    /// One ad that covers the screen, or has done so a moment ago.
    struct Showing {
        platform::AdFormat format;
        std::string unit;
        int view = 0; // as the network calls it
        WantedAd wanted;
        bool isDisplayed = false, isEarned = false, isPaidFor = false, isClicked = false, isOver = false;
        platform::AdInfo info;
        platform::DeviceError error;
        std::vector<game::PlayerCommandResult> given;
        platform::Seconds patienceEnds{0};
        platform::Promise<bool> ended;  // whether it was shown
        platform::Promise<bool> earned; // once the reward is on the disk
    };
    using Shown = std::shared_ptr<Showing>;

    platform::Task<void> StartNetwork();
    void LoadRuntimeConfiguration();
    void LoadForExperiments();
    const std::shared_ptr<LoadedAds>& LoadedOf(platform::AdFormat format) const;
    void OnAdEvent(const platform::AdEvent& event);
    Shown FindShowing(const platform::AdEvent& event) const;
    void OnShowingEvent(const Shown& ad, const platform::AdEvent& event);
    platform::Errand<void> Give(Shown ad);
    void RecordPaid(Showing& ad, const platform::AdInfo& info) const;
    void CountClick(Showing& ad, const platform::AdInfo& info) const;
    platform::Errand<VideoAdDisplayResult> Show(LoadedAds& from, const AdPlacement* placement, WantedAd wanted);
    Shown Begin(LoadedAds& from, const AdPlacement& placement, WantedAd wanted);
    /// For how many first videos of a player an interstitial may stand in.
    bool MayInterstitialStandIn() const;

    const std::shared_ptr<LoadedAds> interstitials =
                                         std::make_shared<LoadedAds>(InterstitialFormat, settings, bids, advisor),
                                     videos = std::make_shared<LoadedAds>(RewardedFormat, settings, bids, advisor),
                                     appOpenAds = std::make_shared<LoadedAds>(AppOpenFormat, settings, bids, advisor);
    std::deque<Shown> showings; // the latest, the newest last
    bool isBusy = false, isStarted = false;
};

} // namespace client
