#include "ads/videos/Interstitial.h"

#include "ads/videos/AdCoverScope.h"
#include "ads/videos/AdMediationManager.h"
#include "analytics/AnalyticsManager.h"
#include "app/Environment.h"
#include "app/logging/Trace.h"
#include "simulation/VideoReward.h"
#include "state/ResourceStats.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {

namespace {

/// In test environments, shows a dialog instead of the ad. The tester chooses there whether the ad succeeds.
platform::DetachedTask<VideoAdDisplayResult> SimulateInterstitial(AdDisplayRequest request, std::string reason) {
    Trace::LogOnce("Showed Simulated Ad " + reason);
    VideoAdDisplayResult result{.ViewId = request.ViewId, .StatsPlacementName = "simulated_interstitial"};
    result.FinishedSuccessfully = co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, "Simulated Interstitial",
                                                                  std::move(reason), "Success", "Error", true);
    if (result.FinishedSuccessfully)
        co_await GiveVideoReward({.Reward = std::move(request.Reward)});
    else
        result.ErrorMessage = "simulated_failure";
    co_return result;
}

} // namespace

platform::DetachedTask<bool> ShowInterstitialAd(std::string context, std::string reason,
                                                std::vector<game::PlayerCommand> reward) {
    const auto ads = ServiceLocator::Ads;
    if (!ads) co_return false;
    GameState::HasSubmittedTurnSinceLastAd = false;
    Trace::LogOnce("Displayed Interstitial Ad");
    if (ServiceLocator::Analytics) ServiceLocator::Analytics->LogAdStart("interstitial", context);
    AdDisplayRequest request{.Trigger = context, .Reward = std::move(reward)};
    StatsProps properties = game::CurrentActivity::Describe();
    properties[StatsProp::trigger] = context;
    properties[StatsProp::ad_id] = request.ViewId;
    properties[StatsProp::prompt_reason] = reason;
    Stats::Count(StatsAction::interstitial_attempt_to_show, properties);
    VideoAdDisplayResult result;
    if (Environment::Current && Environment::Current->DoSimulatedAds()) {
        result = co_await SimulateInterstitial(std::move(request), std::move(reason));
    } else {
        const AdCoverScope coverScope;
        result = co_await ads->DisplayVideoInterstitial(std::move(request));
        Trace::Log(result.FinishedSuccessfully ? "Finished Ad Successfully" : "Finished Ad Unsuccessfully");
    }
    AddProperties(properties, result);
    const bool wasSeen = result.FinishedSuccessfully;
    Stats::Count(wasSeen ? StatsAction::interstitial_impression : StatsAction::interstitial_impression_failed,
                 std::move(properties));
    co_return wasSeen;
}

} // namespace client
