// Developer tools for native ads, which the game shows only to players in an experiment.
#include "ads/videos/AdMediationManager.h"
#include "app/ServiceLocator.h"
#include "devtools/DeveloperDialog.h"

namespace client {
namespace {

/// The placement used for tests. No experiment enables it, so only this tool shows its ads.
constexpr const char* testPlacement = "NativeStartTurn";

/// Kinds of ads that can be requested; the empty string allows any kind.
constexpr const char* creativeKinds[] = {
    "", "image_app_install", "partial_slot", "text_app_install", "text_display", "video_app_install"};

void ChangeCreativeKind(NativeAds& ads, int step) {
    constexpr int count = std::size(creativeKinds);
    const auto currentIndex = std::ranges::find(creativeKinds, ads.creativeKind) - creativeKinds;
    ads.creativeKind = creativeKinds[(currentIndex + step + count) % count];
}

std::string& GetLastShownText() {
    static std::string text;
    return text;
}

void ShowNextAd(NativeAds& ads) {
    const auto* ad = ads.ShowNext(testPlacement);
    GetLastShownText() = ad ? fmt::format("{}\n{}\n{}, {} stars", ad->headline, ad->body, ad->callToAction, ad->stars)
                            : "Can't show test native ad, ad is not ready";
}

std::vector<DeveloperRow> CreateNativeAdsPage() {
    if (!ServiceLocator::Ads) return {{"There are no ads.", {}}};
    const auto& ads = ServiceLocator::Ads->nativeAds;
    const std::string& kind = ads->creativeKind;
    return {
        {fmt::format("Is Native ready?: {}", ads->IsUnshownNativeAdReady(testPlacement)),
         {{"Load", [ads] { ads->PreCacheNativeAdIfRequired(testPlacement); }}, {"Show", [ads] { ShowNextAd(*ads); }}}},
        {GetLastShownText(), {}},
        {fmt::format("Kind: {}", kind.empty() ? "none" : kind),
         {{"<", [ads] { ChangeCreativeKind(*ads, -1); }}, {">", [ads] { ChangeCreativeKind(*ads, 1); }}}},
        {"", {{"Use the network's test unit", [ads] { ads->UseUnitForAllAds("native_test"); }}}}};
}

const DeveloperTools nativeAdTools([](DeveloperTools& tools) {
    tools.Page("Test Native Ads", &CreateNativeAdsPage, DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
