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

/// The result of one full-screen ad.
struct VideoAdDisplayResult {
    bool ShownSuccessfully = false, FinishedSuccessfully = false, DidTimeOut = false;
    bool ShouldReward = false;                            // the player has earned the reward, which is in `Given`
    bool IsRvFauxItt = false, IsRvFauxIttHighCPM = false; // an interstitial replaced the video
    std::string ErrorMessage, ViewId, StatsPlacementName, UnitId;
    platform::AdInfo AdInfo;
    platform::DeviceError ErrorInfo;
    std::vector<game::PlayerCommandResult> Given;
};
/// Adds the result to properties for analytics.
void AddProperties(StatsProps& properties, const VideoAdDisplayResult& result);

/// The trigger of an ad, and the reward for it.
struct AdDisplayRequest {
    std::string Trigger;
    std::vector<game::PlayerCommand> Reward = {};
    std::string ViewId = NewGuid();
};

/// Shows full-screen ads and handles the network's events about them. A reward is granted and saved as soon as the
/// network reports it, even if the game no longer waits for it.
class ShownAds : public platform::Object {
public:
    explicit ShownAds(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    platform::DetachedTask<VideoAdDisplayResult> Show(platform::AdFormat format, AdPlacement placement,
                                                      AdDisplayRequest request);
    void OnEvent(const platform::AdEvent& event);
    /// Called every frame. Ends an ad after a timeout if the network reports nothing more about it.
    void Update();

private:
    /// An ad that is shown, or was shown recently.
    struct Showing {
        platform::AdFormat format;
        std::string unit;
        int view = 0; // the network's id of this view
        AdDisplayRequest request;
        bool isDisplayed = false, isEarned = false, isRevenueReported = false, isClicked = false, isOver = false;
        platform::AdInfo info;
        platform::DeviceError error;
        std::vector<game::PlayerCommandResult> grantResults;
        platform::Seconds deadline{0};
        platform::Promise<> ended, earned; // `earned` resolves once the reward is saved
    };
    using SharedShowing = std::shared_ptr<Showing>;

    SharedShowing StartShowing(platform::AdFormat format, std::string unit, AdDisplayRequest request);
    SharedShowing Find(const platform::AdEvent& event) const;
    platform::DetachedTask<void> GrantReward(SharedShowing ad);
    SeenAd Describe(const Showing& ad, const platform::AdInfo& info) const;

    const std::shared_ptr<const AdSettings> settings;
    std::deque<SharedShowing> showings; // the last few ads, the newest at the end
};

} // namespace client
