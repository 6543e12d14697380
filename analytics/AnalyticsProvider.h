#pragma once

#include "analytics/Sampler.h"
#include "platform/devices/Telemetry.h"

namespace client {

/// An ad that was shown to the player and for which the game is paid.
struct PaidAdView {
    std::string Source; ///< the format of the ad, such as "REWARDED"
    std::string AdUnitId, AdNetworkName, Country, AdNetworkPlacement, Placement, CreativeIdentifier;
    double Revenue = 0;
    std::string SegmentName, AdPlatform, Currency;
};

struct Purchase {
    std::string ProductId;
    double Dollars = 0;
    bool IsSubscription = false;
    std::string TransactionId = {}; ///< must not be written to the log
};

/// Base class of the analytics services. Each service overrides only the functions for events that it needs.
class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;

    /// Returns the name of the service's section in the remote configuration.
    virtual std::string_view Section() const = 0;
    virtual void Configure(const json::object&) {}
    /// Called once, after the player has given consent and before any event is sent.
    virtual void Start() {}
    virtual void Update() {}
    virtual void OnPause() {}

    /// Receives the session tokens of the player who is signed in.
    virtual void SetTokens(const std::string& /*userToken*/, const std::string& /*gameToken*/) {}

    // --- The player
    virtual void SetUserId(std::int64_t) {}
    virtual void SetAttribution(const platform::InstallSource&) {}
    virtual void SetPlayerProperty(std::string_view, const json::value&) {}
    /// Reports the player's variants in the game's experiments, and in the separate experiments of rewarded play.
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
    /// Logs that an ad starts. `type` is "interstitial", "rv" (rewarded video) or "adbar" (banner).
    virtual void LogAdStart(std::string_view /*type*/, const std::string& /*source*/) {}
    virtual void LogAdImpression(const PaidAdView&) {}

    Sampler sampler;
};

} // namespace client
