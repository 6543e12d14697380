#include "ads/banner/AdViews.h"

#include "ads/network/Network.h"
#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "state/experiments/ExperimentManager.h"
#include "state/RemoteConfigurationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::AdEvent;
using platform::AdFormat;

namespace {

constexpr const char *Banner = "MainAdBar", *FirstRectangle = "MRec", *CentreRectangle = "MRecCenter";

/// Returns the position from the settings. If it is not valid, returns the bottom centre.
std::string GetValidPosition(const AdPlacement& placement) {
    constexpr std::string_view validPositions[] = {"TopLeft",    "TopCenter",    "TopRight",
                                                   "Centered",   "CenterLeft",   "CenterRight",
                                                   "BottomLeft", "BottomCenter", "BottomRight"};
    if (std::ranges::find(validPositions, placement.Position) != std::end(validPositions)) return placement.Position;
    if (!placement.Position.empty())
        logger.Error("Failed to parse PlacementPosition in {} settings: {}", placement.FriendlyName,
                     placement.Position);
    return "BottomCenter";
}

/// Returns the sizes of the banner and the screen, for analytics.
StatsProps GetBannerSizes() {
    const auto screen = platform::Engine::Get().ScreenSize();
    const float height = Network().BannerHeightInPixels(platform::Devices::Get().host.Facts());
    return {{StatsProp::banner_width, screen.x},
            {StatsProp::banner_height, height},
            {StatsProp::banner_aspect_ratio, screen.x / std::max(1.f, height)},
            {StatsProp::screen_width, int(screen.x)},
            {StatsProp::screen_height, int(screen.y)},
            {StatsProp::screen_aspect_ratio, screen.x / std::max(1.f, screen.y)}};
}

} // namespace

// --- The banner

bool AdViews::IsBannerAtTop() const {
    const AdPlacement* banner = settings->FindFirstEnabled(Banner);
    return banner && GetValidPosition(*banner).starts_with("Top");
}

void AdViews::RenderBannerAd() {
    if (!settings->FindFirstEnabled(Banner) || isBannerRequested || !MayRequestAds()) return;
    isBannerRequested = true;
    WrapErrors(ShowBanner());
}

platform::Task<void> AdViews::ShowBanner() {
    const AdPlacement& banner = *settings->FindFirstEnabled(Banner);
    std::string unit = co_await advisor->Recommend(AdFormat::Banner, banner.Unit);
    if (!isBannerRequested || !bannerUnit.empty()) co_return;
    settings->AddOverride(banner.Unit, unit, true);
    const auto& remote = ServiceLocator::RemoteConfiguration;
    if (const std::string overrideUnit = remote ? remote->GetString(unit + "_override") : ""; !overrideUnit.empty()) {
        settings->AddOverride(unit, overrideUnit);
        unit = overrideUnit;
    }
    bannerUnit = unit;
    if (!Network().Views().contains(bannerUnit)) {
        bids->Request(AdFormat::Banner, bannerUnit);
        Network().CreateView(AdFormat::Banner, bannerUnit, GetValidPosition(banner));
        const bool isFixed = remote && remote->GetBool("DisableAdaptiveBanners");
        Network().SetExtra(bannerUnit, "adaptive_banner", isFixed ? "false" : "true");
    }
    Network().ShowView(bannerUnit);
}

void AdViews::HideBannerAd() {
    isBannerRequested = isBannerRendered = false;
    if (const std::string unit = std::exchange(bannerUnit, ""); !unit.empty()) Network().HideView(unit);
}

void AdViews::DestroyBannerAd() {
    isBannerRequested = isBannerRendered = false;
    if (const std::string unit = std::exchange(bannerUnit, ""); !unit.empty()) Network().DestroyView(unit);
}

// --- The rectangles

const AdPlacement* AdViews::FindOrCreateRectangle(const std::string& name) {
    if (!MayRequestAds()) return nullptr;
    const AdPlacement* rectangle =
        settings->FindFirstEnabled(name == CentreRectangle ? CentreRectangle : FirstRectangle);
    if (rectangle && !Network().Views().contains(rectangle->Unit)) {
        bids->Request(AdFormat::Rectangle, rectangle->Unit);
        // Both rectangles use the position of the first one, since the screens reserve room only there.
        const AdPlacement* first = settings->FindFirstEnabled(FirstRectangle);
        Network().CreateView(AdFormat::Rectangle, rectangle->Unit, GetValidPosition(first ? *first : *rectangle));
    }
    return rectangle;
}

void AdViews::PrepareRectangles() {
    for (const char* name : {FirstRectangle, CentreRectangle}) FindOrCreateRectangle(name);
}

void AdViews::RenderMRecAd(const std::string& name) {
    if (const AdPlacement* rectangle = FindOrCreateRectangle(name)) Network().ShowView(rectangle->Unit);
}

void AdViews::HideMRecAd() {
    rectangleUnit.clear();
    for (const char* name : {FirstRectangle, CentreRectangle})
        if (const AdPlacement* rectangle = settings->FindFirstEnabled(name);
            rectangle && Network().Views().contains(rectangle->Unit))
            Network().HideView(rectangle->Unit);
}

void AdViews::PauseMRECRefresh() {
    if (std::exchange(isMrecPaused, true)) return;
    for (const char* name : {FirstRectangle, CentreRectangle})
        if (const AdPlacement* rectangle = FindOrCreateRectangle(name)) Network().StopAutomaticReload(rectangle->Unit);
}

void AdViews::TriggerMrecReload(const std::string& name) {
    if (!isMrecPaused) return;
    if (const AdPlacement* rectangle = FindOrCreateRectangle(name)) Network().ReloadView(rectangle->Unit);
}

void AdViews::TearDown() {
    DestroyBannerAd();
    rectangleUnit.clear();
    std::vector<std::string> remainingUnits;
    for (const auto& [unit, view] : Network().Views()) remainingUnits.push_back(unit);
    for (const std::string& unit : remainingUnits) Network().DestroyView(unit);
}

// --- Events of the ad network

ShownAdInfo AdViews::CreateShownAdInfo(const AdEvent& event) const {
    StatsProps properties = event.format == AdFormat::Banner ? GetBannerSizes() : StatsProps();
    if (const auto loadedAdId = loadedAdIds.find(event.unit); loadedAdId != loadedAdIds.end())
        properties[StatsProp::ad_id] = loadedAdId->second;
    return {.Format = event.format,
            .Unit = event.unit,
            .StatsName = settings->GetStatsName(event.unit),
            .AppKey = settings->IronSrcAppKey,
            .Info = event.info,
            .Properties = std::move(properties)};
}

void AdViews::OnEvent(const AdEvent& event) {
    const bool isBanner = event.format == AdFormat::Banner, isLoaded = event.kind == AdEvent::Loaded;
    if (isBanner && (isLoaded || event.kind == AdEvent::LoadFailed))
        advisor->ReportOutcome(event.format, event.unit, isLoaded);
    switch (event.kind) {
    case AdEvent::Loaded: OnLoaded(event); break;
    case AdEvent::LoadFailed:
        logger.Error("Failed to load {} ad {} - {}", isBanner ? "banner" : "MREC", event.unit, event.error.message);
        if (event.unit == bannerUnit) isBannerRendered = false;
        break;
    case AdEvent::RevenuePaid:
        RecordAdRevenueOfView(CreateShownAdInfo(event));
        if (event.unit == bannerUnit && GetExperimentVariant(ExperimentNames::ApsRequestBanner) == 1)
            bids->Request(AdFormat::Banner, bannerUnit);
        break;
    case AdEvent::Clicked:
        if (clickedAdIds.insert(loadedAdIds[event.unit]).second) LogClick(CreateShownAdInfo(event));
        break;
    default: break;
    }
}

void AdViews::OnLoaded(const AdEvent& event) {
    const auto view = Network().Views().find(event.unit);
    if (view == Network().Views().end() || !view->second.isShown) return; // the ad was hidden while it was loading
    const bool isBanner = event.format == AdFormat::Banner;
    if (isBanner)
        isBannerRendered = event.unit == bannerUnit;
    else
        rectangleUnit = event.unit;
    loadedAdIds[event.unit] = NewGuid();
    const char* screenName = !isBanner                           ? "start_turn_screen"
                             : HomeEntries::Get().isMatchShown() ? "gameplay"
                                                                 : "main_screen";
    if (isBanner && ServiceLocator::Analytics) ServiceLocator::Analytics->LogAdStart("adbar", Banner);
    Stats::Count(isBanner ? StatsAction::banner_impression : StatsAction::mrec_impression,
                 {{StatsProp::placement, std::string(screenName)},
                  {StatsProp::ad_source, event.info.network},
                  {StatsProp::ad_unit_name, event.unit},
                  {StatsProp::ad_id, loadedAdIds[event.unit]}});
}

} // namespace client
