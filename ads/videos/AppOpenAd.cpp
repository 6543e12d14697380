#include "ads/videos/AppOpenAd.h"

#include "ads/videos/AdCoverScope.h"
#include "ads/videos/AdMediationManager.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "ui/places/AdPacing.h"
#include "ui/places/ForcedPresentations.h"

namespace client {

using platform::Seconds;

bool CanShowAppOpenAd(Seconds timeAway) {
    constexpr int etid = KnownETs::FeatureAppOpenAds;
    if (!GameState::Player || !ServiceLocator::Ads || !ServiceLocator::Ads->IsAppOpenAdReady()) return false;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    if (!game::SeesAds(player, now)) return false;
    if (const auto* limits = ET::Find<game::AppOpenAdComponent>(etid)) {
        const float maxSecondsAway = limits->max_suspend_duration_seconds();
        if (timeAway.count() < limits->min_suspend_duration_seconds() ||
            (maxSecondsAway > 0 && timeAway.count() > maxSecondsAway))
            return false;
    }
    return game::CheckFeature(player, etid, now) && ShouldShow(etid);
}

platform::DetachedTask<void> ShowAppOpenAdIfReady(Seconds timeAway) {
    if (!CanShowAppOpenAd(timeAway)) co_return;
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(*GameState::Player, "AppOpenAd",
                                                                         KnownETs::FeatureAppOpenAds)));
    const AdMuteScope muteScope;
    const auto result = co_await ServiceLocator::Ads->DisplayAppOpenAd();
    if (!result.ShownSuccessfully) co_return;
    StatsProps properties{{StatsProp::placement, std::string("loading_screen")}};
    AddProperties(properties, result);
    Stats::Count(StatsAction::app_open_ad_impression, std::move(properties));
}

} // namespace client
