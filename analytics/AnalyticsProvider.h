#pragma once

#include "analytics/Sampler.h"
#include "platform/devices/Telemetry.h"

namespace client {

/// A paid ad impression.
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

/// An analytics service. Subclasses override only the events that they use.
class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;

    /// Returns the name of the service's section in the remote configuration.
    virtual std::string_view Section() const = 0;
    virtual void Configure(const json::object&) {}
    /// Called once, after the player's consent and before any event.
    virtual void Start() {}
    virtual void Update() {}
    virtual void OnPause() {}

    /// Takes the session tokens of the signed-in player.
    virtual void SetTokens(const std::string& /*userToken*/, const std::string& /*gameToken*/) {}

    // --- The player
    virtual void SetUserId(std::int64_t) {}
    virtual void SetAttribution(const platform::InstallSource&) {}
    virtual void SetPlayerProperty(std::string_view, const json::value&) {}
    /// The second map holds the experiments of rewarded play.
    virtual void LogExperiments(const std::map<std::string, int>& /*gameExperiments*/,
                                const std::map<std::string, int>&) {}

    // --- Events
    virtual void Count(std::string_view, const StatsProps&) {}
    virtual void LogInstall() {}
    virtual void LogDAU() {}
    virtual void LogRevenue(const Purchase&) {}
    /// Logs a step of the player's progress, such as "match_completed".
    virtual void LogMilestone(const std::string&) {}
    virtual void LogSubscriptionBegin(const std::string& /*productId*/, int /*pennies*/, int /*days*/,
                                      int /*freeDays*/) {}
    /// The type is "interstitial", "rv" or "adbar".
    virtual void LogAdStart(std::string_view /*type*/, const std::string& /*source*/) {}
    virtual void LogAdImpression(const PaidAdView&) {}

    Sampler sampler;
};

} // namespace client
