#include "ads/native/NativeAds.h"

#include "ads/network/AdRecords.h"
#include "ads/network/Network.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Requirements.h"

namespace client {

using platform::NativeAd;

namespace {

std::vector<std::string> GetActiveNativeAdsFriendlyNames() {
    switch (GetExperimentVariant(ExperimentNames::NativeAds)) {
    case 1: return {"NativeLobbyMatchList"};
    case 2: return {"NativeEndTurn"};
    case 3: return {"NativeLobbyCarousel"};
    case 4: return {"NativeLobbyMatchList", "NativeEndTurn", "NativeLobbyCarousel"};
    default: return {};
    }
}

StatsProps GetStatsProperties(const AdPlacement& placement) {
    return {{StatsProp::ad_id, placement.Unit}, {StatsProp::waterfall, placement.StatsName}};
}

} // namespace

void NativeAds::PreCacheNativeAdsIfRequired() {
    for (const std::string& placementName : GetActiveNativeAdsFriendlyNames())
        PreCacheNativeAdIfRequired(placementName);
}

NativeAds::SharedAd NativeAds::FindReady(const std::string& placementName) const {
    const auto placementAds = ads.find(placementName);
    if (placementAds == ads.end()) return nullptr;
    const auto ready =
        std::ranges::find_if(placementAds->second, [](const SharedAd& ad) { return ad->IsReadyToShow(); });
    return ready == placementAds->second.end() ? nullptr : *ready;
}

void NativeAds::PreCacheNativeAdIfRequired(const std::string& placementName) {
    if (!FindReady(placementName)) WrapErrors(RequestNativeAd(placementName));
}

platform::Task<void> NativeAds::RequestNativeAd(std::string placementName) {
    const AdPlacement* placement = settings->FindFirstEnabled(placementName);
    if (!placement) {
        logger.Error("failed to load native ad, no ad placement was found in config for friendly name: {}",
                     placementName);
        co_return;
    }
    if (!MayRequestAds()) co_return;
    const auto ad = ads[placementName].emplace_back(std::make_shared<NativeAdWrapper>());
    Stats::Count(StatsAction::native_load_started, {{StatsProp::ad_id, placement->Unit}});
    StatsProps properties = GetStatsProperties(*placement);
    auto loadResult = co_await Network().LoadNative(placement->Unit, creativeKind);
    if (loadResult) {
        ad->NativeAd = std::move(*loadResult);
        Stats::Count(StatsAction::native_load_succeeded, std::move(properties));
        co_return;
    }
    logger.Error("Native ad failed to load: {}", loadResult.error().message);
    std::erase(ads[placementName], ad);
    properties.merge(DescribeFailedLoad(placement->Unit, loadResult.error()));
    Stats::Count(StatsAction::native_load_failed, std::move(properties));
    co_await platform::Wait(std::chrono::minutes(1));
    PreCacheNativeAdIfRequired(placementName);
}

bool NativeAds::CanShowNativeAd(const std::string& placementName) const {
    if (!GameState::Player) return false;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto placementAds = ads.find(placementName);
    return game::SeesAds(player, now) && game::CheckFeature(player, KnownETs::FeatureNativeAds, now) &&
           Contains(GetActiveNativeAdsFriendlyNames(), placementName) && placementAds != ads.end() &&
           std::ranges::any_of(placementAds->second, [](const SharedAd& ad) { return ad->NativeAd.has_value(); });
}

const NativeAd* NativeAds::Preview(const std::string& placementName) const {
    if (CanShowNativeAd(placementName))
        for (const SharedAd& ad : ads.at(placementName))
            if (ad->NativeAd) return &*ad->NativeAd;
    return nullptr;
}

const NativeAd* NativeAds::ShowOrRefresh(const std::string& placementName) {
    if (!CanShowNativeAd(placementName)) return nullptr;
    const auto& placementAds = ads[placementName];
    const auto shownAd = std::ranges::find_if(placementAds, [](const SharedAd& ad) { return ad->shownAt.has_value(); });
    if (shownAd != placementAds.end() && (!(*shownAd)->IsStale(GameTime::Now()) || !FindReady(placementName)))
        return &*(*shownAd)->NativeAd;
    return ShowNext(placementName);
}

const NativeAd* NativeAds::ShowNext(const std::string& placementName) {
    const SharedAd ad = FindReady(placementName);
    if (!ad) return nullptr;
    std::erase_if(ads[placementName], [](const SharedAd& other) { return other->shownAt.has_value(); });
    ad->shownAt = GameTime::Now();
    if (const AdPlacement* placement = settings->FindFirstEnabled(placementName)) {
        StatsProps properties = GetStatsProperties(*placement);
        properties[StatsProp::placement] = placement->Unit;
        Stats::Count(StatsAction::native_impression, std::move(properties));
        Network().ReportNativeShown(placement->Unit, *ad->NativeAd);
    }
    PreCacheNativeAdIfRequired(placementName);
    return &*ad->NativeAd;
}

void NativeAds::Click(const std::string& placementName) {
    if (const AdPlacement* placement = settings->FindFirstEnabled(placementName))
        Network().ReportNativeClicked(placement->Unit);
}

void NativeAds::OnEvent(const platform::AdEvent& event) {
    if (event.kind == platform::AdEvent::Clicked) logger.Info("Native ad clicked: {}", event.unit);
    if (event.kind == platform::AdEvent::RevenuePaid)
        RecordAdRevenueOfView({.Format = event.format,
                               .Unit = event.unit,
                               .StatsName = settings->GetStatsName(event.unit),
                               .AppKey = settings->IronSrcAppKey,
                               .Info = event.info});
}

void NativeAds::UseUnitForAllAds(const std::string& unit) {
    for (AdPlacement& placement : settings->Placements)
        if (placement.FriendlyName.starts_with("Native")) placement.Unit = unit;
    ads.clear();
    PreCacheNativeAdsIfRequired();
}

} // namespace client
