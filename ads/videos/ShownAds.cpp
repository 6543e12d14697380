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

/// Timeouts for the network to report the start and the end of an ad. If one expires, the game continues without the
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
    const SharedShowing ad = StartShowing(format, placement.Unit, std::move(request));
    co_await ad->ended;
    if (ad->isDisplayed && !ad->isEarned) co_await EndsWithin(ad->earned.Wait(), rewardTimeout);
    if (ad->isEarned) co_await EndsWithin(ad->earned.Wait(), saveTimeout);
    ad->isOver = true;
    result.ShownSuccessfully = ad->isDisplayed;
    result.ShouldReward = result.FinishedSuccessfully = ad->isEarned;
    result.AdInfo = ad->info;
    result.ErrorInfo = ad->error;
    result.Given = std::move(ad->grantResults);
    if (!ad->isEarned) result.ErrorMessage = ad->isDisplayed ? "closed" : "failed_to_display";
    co_return result;
}

ShownAds::SharedShowing ShownAds::StartShowing(AdFormat format, std::string unit, AdDisplayRequest request) {
    // Number of recent ads that are kept, since the network may report events late.
    constexpr std::size_t maxShowings = 5;
    const auto ad = std::make_shared<Showing>();
    ad->format = format;
    ad->unit = std::move(unit);
    ad->request = std::move(request);
    showings.push_back(ad);
    if (showings.size() > maxShowings) showings.pop_front();
    ad->deadline = Now() + startTimeout;
    ad->view = platform::Devices::Get().ads.Show(format, ad->unit);
    return ad;
}

void ShownAds::Update() {
    if (showings.empty() || showings.back()->ended.IsResolved() || Now() < showings.back()->deadline) return;
    logger.Error("Timed out waiting for events of the ad from {}", showings.back()->unit);
    showings.back()->ended.Resolve();
}

ShownAds::SharedShowing ShownAds::Find(const AdEvent& event) const {
    const auto isAboutAd = [&](const SharedShowing& ad) {
        return ad->format == event.format && ad->unit == event.unit &&
               (event.view ? ad->view == event.view : !ad->isOver);
    };
    const auto found = std::ranges::find_if(showings, isAboutAd);
    return found == showings.end() ? nullptr : *found;
}

SeenAd ShownAds::Describe(const Showing& ad, const platform::AdInfo& info) const {
    return {.Format = ad.format,
            .Unit = ad.unit,
            .StatsName = settings->StatsNameOf(ad.unit),
            .AppKey = settings->IronSrcAppKey,
            .Info = info,
            .Properties = {{StatsProp::trigger, ad.request.Trigger}, {StatsProp::ad_id, ad.request.ViewId}}};
}

void ShownAds::OnEvent(const AdEvent& event) {
    const SharedShowing ad = Find(event);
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
        if (!std::exchange(ad->isRevenueReported, true)) RecordPaidView(Describe(*ad, event.info));
        break;
    case AdEvent::Clicked:
        if (!std::exchange(ad->isClicked, true)) LogClick(Describe(*ad, event.info));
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

DetachedTask<void> ShownAds::GrantReward(SharedShowing ad) {
    if (std::exchange(ad->isEarned, true)) co_return;
    const bool isLate = ad->isOver; // the game has already continued without the reward
    if (isLate && !CanStillGrant(ad->request.Reward)) {
        logger.Warn("{} has reported a reward too late to grant it", ad->unit);
        co_return;
    }
    ad->grantResults = (co_await GiveVideoReward({.Reward = std::move(ad->request.Reward)})).Given;
    ad->earned.Resolve();
}

} // namespace client
