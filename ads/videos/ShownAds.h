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

/// What became of one ad that covered the screen.
struct VideoAdDisplayResult {
    bool ShownSuccessfully = false, FinishedSuccessfully = false, DidTimeOut = false;
    bool ShouldReward = false;                            // and Given was given
    bool IsRvFauxItt = false, IsRvFauxIttHighCPM = false; // an interstitial stood in for the video
    std::string ErrorMessage, ViewId, StatsPlacementName, UnitId;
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
    std::string ViewId = NewGuid();
};

/// Puts ads over the whole screen and hears what becomes of each. What the player earns with one is given and saved in
/// the moment in which the network says so, wherever the game is by then.
class ShownAds : public platform::Object {
public:
    explicit ShownAds(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    platform::Errand<VideoAdDisplayResult> Show(platform::AdFormat format, AdPlacement placement, WantedAd wanted);
    void OnEvent(const platform::AdEvent& event);
    /// Every frame: an ad that the network has lost does not hold up the game.
    void Update();

private:
    /// One that is shown, or was a moment ago.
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
        platform::Promise<> ended, earned; // the latter once the reward is on the disk
    };
    using Shown = std::shared_ptr<Showing>;

    Shown Begin(platform::AdFormat format, std::string unit, WantedAd wanted);
    Shown Find(const platform::AdEvent& event) const;
    platform::Errand<void> Give(Shown ad);
    SeenAd Describe(const Showing& ad, const platform::AdInfo& info) const;

    const std::shared_ptr<const AdSettings> settings;
    std::deque<Shown> showings; // the latest, the newest last
};

} // namespace client
