#pragma once

#include "ads/network/AdRecords.h"
#include "ads/network/AdSettings.h"
#include "analytics/Stats.h"
#include "app/util/Guid.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"
#include "state/Commands.h"

#include <deque>

namespace client {

/// The result of showing a full-screen ad.
struct VideoAdDisplayResult {
    bool ShownSuccessfully = false, FinishedSuccessfully = false, DidTimeOut = false;
    /// Whether the player has earned the reward.
    bool ShouldReward = false;
    /// Whether an interstitial was shown instead of the video, and whether it was a high-CPM one.
    bool IsRvFauxItt = false, IsRvFauxIttHighCPM = false;
    std::string ErrorMessage, ViewId, StatsPlacementName, UnitId;
    platform::AdInfo AdInfo;
    platform::DeviceError ErrorInfo;
    std::vector<game::PlayerCommandResult> Given;
};
/// Adds the result to the analytics properties.
void AddProperties(StatsProps& properties, const VideoAdDisplayResult& result);

/// What triggered an ad, and the commands that grant its reward.
struct AdDisplayRequest {
    std::string Trigger;
    std::vector<game::PlayerCommand> Reward = {};
    std::string ViewId = NewGuid();
};

/// Shows full-screen ads, and grants their rewards. The reward for a rewarded video is granted as soon as the network
/// reports it, the reward for any other ad as soon as the ad is visible.
class ShownAds : public platform::Object {
public:
    explicit ShownAds(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    platform::DetachedTask<VideoAdDisplayResult> Show(platform::AdFormat format, AdPlacement placement,
                                                      AdDisplayRequest request);
    void OnEvent(const platform::AdEvent& event);
    /// Call this once per frame. If the network reports nothing more about an ad, ends the ad after a timeout.
    void Update();

private:
    /// An ad that is being shown or was shown recently.
    struct ShownAd {
        platform::AdFormat format;
        std::string unit;
        int showingId = 0; // id that AdNetwork::Show returned for this ad
        AdDisplayRequest request;
        bool isDisplayed = false, isRewardEarned = false, isRevenueReported = false, isClicked = false,
             hasGameContinued = false;
        platform::AdInfo info;
        platform::DeviceError error;
        std::vector<game::PlayerCommandResult> grantResults;
        platform::Seconds deadline{0};
        /// `ended` resolves when the ad has ended, and `rewardSaved` when its reward has been saved.
        platform::Promise<> ended, rewardSaved;
    };
    using SharedAd = std::shared_ptr<ShownAd>;

    SharedAd StartAd(platform::AdFormat format, std::string unit, AdDisplayRequest request);
    SharedAd Find(const platform::AdEvent& event) const;
    platform::DetachedTask<void> GrantReward(SharedAd ad);
    ShownAdInfo CreateShownAdInfo(const ShownAd& ad, const platform::AdInfo& info) const;

    const std::shared_ptr<const AdSettings> settings;
    std::deque<SharedAd> recentAds; // the most recent ads, the newest last
};

} // namespace client
