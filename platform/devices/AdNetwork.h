#pragma once

#include "platform/devices/DeviceBridge.h"
#include "platform/scene/Signal.h"

#include <boost/describe.hpp>

#include <set>

namespace platform {

enum class AdFormat { Interstitial, Rewarded, AppOpen, Banner, Rectangle, Native };
BOOST_DESCRIBE_ENUM(AdFormat, Interstitial, Rewarded, AppOpen, Banner, Rectangle, Native)

struct DeviceFacts;

/// The origin and revenue of an ad.
struct AdInfo {
    std::string network = "House", networkPlacement, placement, creative = "tea";
    double revenue = .01; ///< revenue per impression, in `currency`
    std::string currency = "USD";
    std::string waterfallName, waterfallTest;
    int waterfallMilliseconds = 0;
    std::string buyer;
};
BOOST_DESCRIBE_STRUCT(AdInfo, (),
                      (network, networkPlacement, placement, creative, revenue, currency, waterfallName, waterfallTest,
                       waterfallMilliseconds, buyer))

struct AdEvent {
    enum Kind { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, RevenuePaid, RewardEarned, Hidden };
    static constexpr int noFill = 204;

    Kind kind;
    AdFormat format;
    std::string unit;
    AdInfo info;
    DeviceError error; ///< set for the events LoadFailed and DisplayFailed
    int showingId = 0; ///< number that Show returned for this display of an ad; 0 for other events
};

/// The parts of a native ad, which the game lays out itself.
struct NativeAd {
    std::string headline = "Tea time", body = "Sit down with a good word and a warm cup.", price, advertiser = "House",
                store, callToAction = "Have a cup";
    double stars = 4.5;
    std::string picture = "Art/Panels/Tea", icon = "Art/Panels/Tea"; ///< names of assets
    AdInfo info;
};
BOOST_DESCRIBE_STRUCT(NativeAd, (),
                      (headline, body, price, advertiser, store, callToAction, stars, picture, icon, info))

/// Shows ads of all formats. Each ad comes from an ad unit: an id that is registered with the network for one format.
/// `events` reports the progress of all ads.
class AdNetwork : public Object {
public:
    explicit AdNetwork(DeviceBridge& bridge) : bridge(bridge) {}

    Signal<const AdEvent&> events;

    Task<DeviceResult<bool>> Start(std::string_view key, std::string_view userId,
                                   const std::vector<std::string>& units);
    void SetMuted(bool muted) { bridge.Send("AdNetwork.SetMuted", {{"muted", muted}}); }
    /// Sends an extra parameter for one ad unit, or for all units if `unit` is empty.
    void SetExtra(std::string_view unit, std::string_view name, std::string_view value) {
        bridge.Send("AdNetwork.SetExtra", {{"unit", unit}, {"name", name}, {"value", value}});
    }
    /// Turns the network's own logging on or off.
    void SetVerbose(bool verbose) { bridge.Send("AdNetwork.SetVerbose", {{"verbose", verbose}}); }
    /// Sets whether ads may be personalised by the player's activity in other apps.
    void AllowTracking(bool isAllowed) { bridge.Send("AdNetwork.AllowTracking", {{"isAllowed", isAllowed}}); }
    std::string CountryCode() { return bridge.Read<std::string>("AdNetwork.CountryCode", "US"); }
    std::string Version() { return bridge.Read<std::string>("AdNetwork.Version", "local"); }
    void ShowDebugger(bool aboutCreatives) {
        bridge.Send("AdNetwork.ShowDebugger", {{"aboutCreatives", aboutCreatives}});
    }

    // --- Interstitials, rewarded videos, app-open ads: each is loaded, then shown once.
    void Load(AdFormat format, std::string unit);
    bool IsReady(const std::string& unit) const { return loadedAds.contains(unit); }
    /// Shows a loaded ad. Returns a number that the ad's events repeat in `showingId`.
    int Show(AdFormat format, std::string unit);

    // --- Banners and rectangles: they load by themselves while they are shown.
    struct View {
        AdFormat format;
        std::string position; ///< such as "BottomCenter"
        bool isShown = false;
    };
    void CreateView(AdFormat format, std::string unit, std::string position);
    void ShowView(const std::string& unit);
    void HideView(const std::string& unit);
    /// Reports that the player has tapped the ad.
    void ReportViewClicked(const std::string& unit);
    void DestroyView(const std::string& unit);
    /// Loads another ad into the same view.
    void ReloadView(const std::string& unit);
    void StopAutomaticReload(std::string_view unit) { bridge.Send("AdNetwork.StopAutomaticReload", {{"unit", unit}}); }
    const std::map<std::string, View>& Views() const { return views; }
    /// Returns the height of a banner in units of 1/160 inch. This simulated network uses the same height for every
    /// width.
    float BannerHeight(float /*width*/) { return bridge.Read("AdNetwork.BannerHeight", 50.f); }
    /// Returns the maximum height of a banner on this screen, in pixels.
    float BannerHeightInPixels(const DeviceFacts& facts);

    Task<DeviceResult<NativeAd>> LoadNative(std::string_view unit, std::string_view creativeKind = {});
    void ReportNativeShown(std::string unit, const NativeAd& ad);
    void ReportNativeClicked(std::string unit) {
        events({AdEvent::Clicked, AdFormat::Native, std::move(unit), {}, {}});
    }

    // --- Bidding: services that offer a price for an ad before it is loaded.
    void StartBidding(std::string_view appId, bool isTest) {
        bridge.Send("AdNetwork.StartBidding", {{"appId", RedactSecret(appId)}, {"isTest", isTest}});
    }
    /// Sets a fact about the player that every bidder receives.
    void SetBiddingAttribute(std::string_view name, std::string_view value) {
        bridge.Send("AdNetwork.SetBiddingAttribute", {{"name", name}, {"value", value}});
    }
    Task<DeviceResult<std::string>> RequestBid(std::string_view slot, int width, int height, bool isVideo);
    void StartAdvisor(std::string_view key) { bridge.Send("AdNetwork.StartAdvisor", {{"key", RedactSecret(key)}}); }
    struct Advice {
        std::string unit;       ///< ad unit to load; empty if there is no advice
        double floorPrice = -1; ///< minimum price to ask for; negative for no minimum
    };
    Task<DeviceResult<Advice>> GetAdvice(AdFormat format);
    void ReportToAdvisor(AdFormat format, const Advice& advice, std::string_view unit, bool loaded);
    void StartQualityCheck(std::string_view key, std::string_view userId) {
        bridge.Send("AdNetwork.StartQualityCheck", {{"key", RedactSecret(key)}, {"userId", RedactSecret(userId)}});
    }

private:
    Task<> LoadAndReport(AdFormat format, std::string unit);
    Task<> ShowAndReport(AdFormat format, std::string unit, int showingId);
    Task<> LoadView(std::string unit);

    DeviceBridge& bridge;
    std::map<std::string, AdInfo> loadedAds;
    std::map<std::string, View> views;
    int lastShowingId = 0;
};
BOOST_DESCRIBE_STRUCT(AdNetwork::Advice, (), (unit, floorPrice))

} // namespace platform
