#pragma once

#include "analytics/Sampler.h"
#include "platform/devices/Telemetry.h"

namespace client {

/// An ad that was seen and paid for.
struct PaidAdView {
    std::string Source; ///< the format, such as "REWARDED"
    std::string AdUnitId, AdNetworkName, Country, AdNetworkPlacement, Placement, CreativeIdentifier;
    double Revenue = 0;
    std::string SegmentName, AdPlatform, Currency;
};

struct Purchase {
    std::string ProductId;
    double Dollars = 0;
    bool IsSubscription = false;
    std::string TransactionId = {}; ///< never to be logged
};

/// A service that hears what players do. Each takes what it has a use for.
class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;

    /// Its part of the makers' settings.
    virtual std::string_view Section() const = 0;
    virtual void Configure(const json::object&) {}
    /// Once, before anything else is told: not before the player has agreed.
    virtual void Start() {}
    virtual void Update() {}
    virtual void OnPause() {}

    /// With which the player is signed in at the makers' service.
    virtual void SetTokens(const std::string& /*userToken*/, const std::string& /*gameToken*/) {}

    // --- Who the player is
    virtual void SetUserId(std::int64_t) {}
    virtual void SetAttribution(const platform::InstallSource&) {}
    virtual void SetPlayerProperty(std::string_view, const json::value&) {}
    /// The second ones are those of playing for money.
    virtual void LogExperiments(const std::map<std::string, int>& /*own*/, const std::map<std::string, int>&) {}

    // --- What happens
    virtual void Count(std::string_view, const StatsProps&) {}
    virtual void LogInstall() {}
    virtual void LogDAU() {}
    virtual void LogRevenue(const Purchase&) {}
    /// Something that players reach on their way, such as "match_completed".
    virtual void LogMilestone(const std::string&) {}
    virtual void LogSubscriptionBegin(const std::string& /*productId*/, int /*pennies*/, int /*days*/,
                                      int /*freeDays*/) {}
    /// An ad begins: "interstitial", "rv" or "adbar".
    virtual void LogAdStart(std::string_view /*type*/, const std::string& /*source*/) {}
    virtual void LogAdImpression(const PaidAdView&) {}

    Sampler sampler;
};

} // namespace client
