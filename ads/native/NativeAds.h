#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// One native ad, from the request until it is replaced.
struct NativeAdWrapper {
    std::optional<platform::NativeAd> NativeAd;
    std::optional<platform::Time> shownAt;

    bool IsReadyToShow() const { return NativeAd && !shownAt; }
    /// Whether the ad was shown long enough to be replaced.
    bool IsStale(platform::Time now) const { return shownAt && now - *shownAt > std::chrono::seconds(10); }
};

/// Preloads native ads for the placements that the player's experiment enables: "NativeLobbyMatchList",
/// "NativeLobbyCarousel" and "NativeEndTurn".
class NativeAds : public platform::Object {
public:
    explicit NativeAds(std::shared_ptr<AdSettings> settings) : settings(std::move(settings)) {}

    void PreCacheNativeAdsIfRequired();
    /// Loads an ad for this placement, whether or not an experiment enables it.
    void PreCacheNativeAdIfRequired(const std::string& placementName);
    bool IsUnshownNativeAdReady(const std::string& placementName) const { return FindReady(placementName) != nullptr; }
    /// Whether the placement is enabled and has an ad.
    bool CanShowNativeAd(const std::string& placementName) const;
    /// Returns the ad that is or will be shown, without counting an impression; null if there is none.
    const platform::NativeAd* Preview(const std::string& placementName) const;
    /// Returns the ad to show: the same for ten seconds, then the next one as soon as it is loaded. Null if there is
    /// none.
    const platform::NativeAd* ShowOrRefresh(const std::string& placementName);
    /// Shows the next loaded ad, whether or not an experiment enables the placement; null if there is none.
    const platform::NativeAd* ShowNext(const std::string& placementName);
    void Click(const std::string& placementName);
    void OnEvent(const platform::AdEvent& event);

    // --- For developers
    /// Requests only ads of this kind, such as "text_display"; empty for any.
    std::string creativeKind;
    /// Loads the ads of all native placements from this unit.
    void UseUnitForAllAds(const std::string& unit);

private:
    using SharedAd = std::shared_ptr<NativeAdWrapper>;
    SharedAd FindReady(const std::string& placementName) const;
    platform::Task<void> RequestNativeAd(std::string placementName);

    const std::shared_ptr<AdSettings> settings;
    std::map<std::string, std::vector<SharedAd>> ads; // by placement, each list in the order of its requests
};

} // namespace client
