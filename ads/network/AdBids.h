#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Requests bids for the next ad from a bidding service, and passes them on to the ad network.
class AdBids : public platform::Object {
public:
    explicit AdBids(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    /// Starts the bidding service. Does nothing if the settings contain no app id for it.
    void Start();
    /// Requests a bid. Call this before loading the ad unit.
    void Request(platform::AdFormat format, const std::string& unit) { WrapErrors(RequestAndRetry(format, unit)); }

private:
    struct BidSlot;
    static const BidSlot* FindBidSlot(platform::AdFormat format);
    /// Requests a bid. Returns whether the service sent one.
    platform::Task<bool> SendBidRequest(platform::AdFormat format, std::string unit);
    platform::Task<void> RequestAndRetry(platform::AdFormat format, std::string unit);

    const std::shared_ptr<const AdSettings> settings;
    bool isStarted = false;
    /// Ad formats or ad units for which Request does nothing, because a bid was already requested.
    std::set<std::string> requestedBids;
    std::map<std::string, int> consecutiveFailures; // key: ad format or ad unit
};

} // namespace client
