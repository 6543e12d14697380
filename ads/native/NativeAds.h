#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// A native ad. Created when the ad is requested. Destroyed if the ad fails to load, or when another ad replaces it.
struct NativeAdWrapper {
    std::optional<platform::NativeAd> NativeAd;
    std::optional<platform::Time> shownAt;

    bool IsReadyToShow() const { return NativeAd && !shownAt; }
    /// Whether the ad was first shown more than ten seconds ago, so that another one may replace it.
    bool IsStale(platform::Time now) const { return shownAt && now - *shownAt > std::chrono::seconds(10); }
};

class NativeAds : public platform::Object {
public:
    explicit NativeAds(std::shared_ptr<AdSettings> settings) : settings(std::move(settings)) {}

    void PreCacheNativeAdsIfRequired();
    /// Loads an ad for this placement if none is ready, even if no experiment enables the placement.
    void PreCacheNativeAdIfRequired(const std::string& placementName);
    bool IsUnshownNativeAdReady(const std::string& placementName) const { return FindReady(placementName) != nullptr; }
    /// Whether this player sees native ads, the placement is enabled, and an ad is loaded for it.
    bool CanShowNativeAd(const std::string& placementName) const;
    /// Returns the ad that is shown now or, if there is none, the next loaded one. Does not count the ad as shown. Null
    /// if CanShowNativeAd() is false.
    const platform::NativeAd* Preview(const std::string& placementName) const;
    /// Returns the ad to show now; null if CanShowNativeAd() is false. Keeps the current ad for at least ten seconds,
    /// and until another one is loaded.
    const platform::NativeAd* ShowOrRefresh(const std::string& placementName);
    /// Replaces the shown ad with the next loaded one, even if no experiment enables the placement. Returns null if no
    /// other ad is loaded.
    const platform::NativeAd* ShowNext(const std::string& placementName);
    void Click(const std::string& placementName);
    void OnEvent(const platform::AdEvent& event);

    // --- For developers
    /// kind of ads to request, such as "text_display"; empty for any kind
    std::string creativeKind;
    /// Loads the ads for all native placements from this ad unit.
    void UseUnitForAllAds(const std::string& unit);

private:
    using SharedAd = std::shared_ptr<NativeAdWrapper>;
    SharedAd FindReady(const std::string& placementName) const;
    platform::Task<void> RequestNativeAd(std::string placementName);

    const std::shared_ptr<AdSettings> settings;
    std::map<std::string, std::vector<SharedAd>> ads; // requested ads by placement, the oldest first
};

} // namespace client
