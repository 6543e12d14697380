#pragma once

#include "ads/videos/LoadedAds.h"
#include "state/Commands.h"

namespace client {

/// What became of one ad that covered the screen.
struct VideoAdDisplayResult {
    bool ShownSuccessfully = false, FinishedSuccessfully = false, DidTimeOut = false;
    bool ShouldReward = false;                            // and Given was given
    bool IsRvFauxItt = false, IsRvFauxIttHighCPM = false; // an interstitial stood in for the video
    std::string ErrorMessage, StatsPlacementName;
    platform::AdInfo AdInfo;
    std::vector<game::PlayerCommandResult> Given;
};

/// Loads ads ahead and shows one at a time. What the player earns with one is given and saved in the moment in which
/// the network says so, wherever the game is by then.
class AdMediationManager : public platform::Object {
public:
    /// Whether the game may go on; without ads it does.
    platform::Task<bool> Init();

    bool IsRewardedVideoAvailable() const;
    bool IsInterstitialReady() const { return !showing && interstitials->Ready(); }
    platform::Errand<VideoAdDisplayResult> DisplayRewardedVideo(std::vector<game::PlayerCommand> reward);
    platform::Errand<VideoAdDisplayResult> DisplayVideoInterstitial(std::vector<game::PlayerCommand> reward = {});

private:
    /// The ad that covers the screen now.
    struct Showing {
        platform::AdFormat format;
        std::string unit;
        std::vector<game::PlayerCommand> reward;
        bool isDisplayed = false, isEarned = false, isPaidFor = false;
        platform::AdInfo info;
        platform::DeviceError error;
        std::vector<game::PlayerCommandResult> given;
        platform::Promise<bool> ended;  // whether it was shown
        platform::Promise<bool> earned; // once the reward is on the disk
    };

    void OnAdEvent(const platform::AdEvent& event);
    platform::Errand<void> Give(std::shared_ptr<Showing> ad);
    void CountRevenue(Showing& ad);
    platform::Errand<VideoAdDisplayResult> Show(LoadedAds& from, const AdPlacement* placement,
                                                std::vector<game::PlayerCommand> reward);
    /// For how many first videos of a player an interstitial may stand in.
    bool MayInterstitialStandIn() const;

    const std::shared_ptr<AdSettings> settings = std::make_shared<AdSettings>();
    const std::shared_ptr<LoadedAds> interstitials = std::make_shared<LoadedAds>(InterstitialFormat, settings),
                                     videos = std::make_shared<LoadedAds>(RewardedFormat, settings);
    std::shared_ptr<Showing> showing;
    bool isBusy = false;
};

} // namespace client
