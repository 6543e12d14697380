#include "ads/videos/ShownAds.h"

#include "ads/videos/LateReward.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "simulation/VideoReward.h"

namespace client {

using platform::AdEvent;
using platform::AdFormat;
using platform::DetachedTask;
using platform::EndsWithin;
using namespace std::chrono_literals;

namespace {

/// Timeouts for the network to report the start and the end of an ad. If one expires, the game no longer waits for the
/// ad.
constexpr platform::Seconds startTimeout(15), endTimeout(300);
/// Timeouts after the end of an ad: for the network to report the reward, and for the game to save it.
constexpr auto rewardTimeout = 500ms, saveTimeout = 10'000ms;

platform::Seconds Now() { return platform::MainLoop::Get().RealTime(); }

} // namespace

void AddProperties(StatsProps& properties, const VideoAdDisplayResult& result) {
    properties[StatsProp::ad_id] = result.ViewId;
    properties[StatsProp::waterfall] = result.StatsPlacementName;
    if (result.ShownSuccessfully) {
        AddProperties(properties, result.AdInfo);
        properties[StatsProp::ad_unit_name] = result.UnitId;
    }
    if (result.FinishedSuccessfully) return;
    properties[StatsProp::error] = result.ShownSuccessfully ? "failed_to_finish" : "failed_to_start";
    properties[StatsProp::message] = result.ErrorMessage;
    AddProperties(properties, result.ErrorInfo);
}

DetachedTask<VideoAdDisplayResult> ShownAds::Show(AdFormat format, AdPlacement placement, AdDisplayRequest request) {
    VideoAdDisplayResult result{
        .ViewId = request.ViewId, .StatsPlacementName = placement.NameForStats(), .UnitId = placement.Unit};
    const SharedAd ad = StartAd(format, placement.Unit, std::move(request));
    co_await ad->ended;
    if (ad->isDisplayed && !ad->isRewardEarned) co_await EndsWithin(ad->rewardSaved.Wait(), rewardTimeout);
    if (ad->isRewardEarned) co_await EndsWithin(ad->rewardSaved.Wait(), saveTimeout);
    ad->hasGameContinued = true;
    result.ShownSuccessfully = ad->isDisplayed;
    result.ShouldReward = result.FinishedSuccessfully = ad->isRewardEarned;
    result.AdInfo = ad->info;
    result.ErrorInfo = ad->error;
    result.Given = std::move(ad->grantResults);
    if (!ad->isRewardEarned) result.ErrorMessage = ad->isDisplayed ? "closed" : "failed_to_display";
    co_return result;
}

ShownAds::SharedAd ShownAds::StartAd(AdFormat format, std::string unit, AdDisplayRequest request) {
    // Number of recent ads that are kept, since the network may report events late.
    constexpr std::size_t maxRecentAds = 5;
    const auto ad = std::make_shared<ShownAd>();
    ad->format = format;
    ad->unit = std::move(unit);
    ad->request = std::move(request);
    recentAds.push_back(ad);
    if (recentAds.size() > maxRecentAds) recentAds.pop_front();
    ad->deadline = Now() + startTimeout;
    ad->showingId = platform::Devices::Get().ads.Show(format, ad->unit);
    return ad;
}

void ShownAds::Update() {
    if (recentAds.empty() || recentAds.back()->ended.IsResolved() || Now() < recentAds.back()->deadline) return;
    logger.Error("Timed out waiting for events of the ad from {}", recentAds.back()->unit);
    recentAds.back()->ended.Resolve();
}

ShownAds::SharedAd ShownAds::Find(const AdEvent& event) const {
    const auto isAboutAd = [&](const SharedAd& ad) {
        return ad->format == event.format && ad->unit == event.unit &&
               (event.showingId ? ad->showingId == event.showingId : !ad->hasGameContinued);
    };
    const auto found = std::ranges::find_if(recentAds, isAboutAd);
    return found == recentAds.end() ? nullptr : *found;
}

ShownAdInfo ShownAds::CreateShownAdInfo(const ShownAd& ad, const platform::AdInfo& info) const {
    return {.Format = ad.format,
            .Unit = ad.unit,
            .StatsName = settings->GetStatsName(ad.unit),
            .AppKey = settings->IronSrcAppKey,
            .Info = info,
            .Properties = {{StatsProp::trigger, ad.request.Trigger}, {StatsProp::ad_id, ad.request.ViewId}}};
}

void ShownAds::OnEvent(const AdEvent& event) {
    const SharedAd ad = Find(event);
    if (!ad) return; // the event belongs to an ad that is no longer kept
    switch (event.kind) {
    case AdEvent::Displayed:
        ad->isDisplayed = true;
        ad->info = event.info;
        ad->deadline = Now() + endTimeout;
        if (ad->format != AdFormat::Rewarded)
            WrapErrors(GrantReward(ad)); // for other formats, the reward is granted as soon as the ad is visible
        break;
    case AdEvent::RewardEarned:
        if (ad->isDisplayed) WrapErrors(GrantReward(ad));
        break;
    case AdEvent::RevenuePaid:
        if (!std::exchange(ad->isRevenueReported, true)) RecordAdRevenueOfView(CreateShownAdInfo(*ad, event.info));
        break;
    case AdEvent::Clicked:
        if (!std::exchange(ad->isClicked, true)) LogClick(CreateShownAdInfo(*ad, event.info));
        break;
    case AdEvent::DisplayFailed:
        ad->isDisplayed = false;
        ad->error = event.error;
        logger.Error("Failed to display the ad from {}: {} {}", ad->unit, event.error.code, event.error.message);
        [[fallthrough]];
    case AdEvent::Hidden: ad->ended.Resolve(); break;
    default: break;
    }
}

DetachedTask<void> ShownAds::GrantReward(SharedAd ad) {
    if (std::exchange(ad->isRewardEarned, true)) co_return;
    const bool isLate = ad->hasGameContinued; // the game has already continued without the reward
    if (isLate && !CanStillGrant(ad->request.Reward)) {
        logger.Warn("{} has reported a reward too late to grant it", ad->unit);
        co_return;
    }
    ad->grantResults = (co_await GiveVideoReward({.Reward = std::move(ad->request.Reward)})).Given;
    ad->rewardSaved.Resolve();
}

} // namespace client
