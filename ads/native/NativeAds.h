#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/core/Time.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// One ad in parts, from the request until it is forgotten.
struct NativeAdWrapper {
    std::optional<platform::NativeAd> NativeAd;
    std::optional<platform::Time> shownAt;

    bool IsReadyToShow() const { return NativeAd && !shownAt; }
    /// Seen long enough: another one may take its place.
    bool IsStale(platform::Time now) const { return shownAt && now - *shownAt > std::chrono::seconds(10); }
};

/// Keeps ads in parts ready for the places that the player's experiment gives them: "NativeLobbyMatchList",
/// "NativeLobbyCarousel" and "NativeEndTurn".
class NativeAds : public platform::Object {
public:
    explicit NativeAds(std::shared_ptr<AdSettings> settings) : settings(std::move(settings)) {}

    void PreCacheNativeAdsIfRequired();
    /// For one place, whoever has it.
    void PreCacheNativeAdIfRequired(const std::string& place);
    bool IsUnshownNativeAdReady(const std::string& place) const { return FindReady(place) != nullptr; }
    /// Whether that place may show one, and there is one.
    bool CanShowNativeAd(const std::string& place) const;
    /// What it shows now, or will: nothing counts as seen yet. Null when there is none.
    const platform::NativeAd* Preview(const std::string& place) const;
    /// What it shows now: the same for ten seconds, then a new one as soon as there is one. Null hides the place.
    const platform::NativeAd* ShowOrRefresh(const std::string& place);
    /// The next one that waits, whoever has the place; null when there is none.
    const platform::NativeAd* ShowNext(const std::string& place);
    void Click(const std::string& place);
    void OnEvent(const platform::AdEvent& event);

    // --- For developers
    /// Such as "text_display": only ads of that kind are asked for. Empty for any.
    std::string creativeKind;
    /// Every place gets its ads from this unit from now on.
    void TakeAllFrom(const std::string& unit);

private:
    using Waiting = std::shared_ptr<NativeAdWrapper>;
    Waiting FindReady(const std::string& place) const;
    platform::Task<void> RequestNativeAd(std::string place);

    const std::shared_ptr<AdSettings> settings;
    std::map<std::string, std::vector<Waiting>> ads; // by place, in the order of their requests
};

} // namespace client
