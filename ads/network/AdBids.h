#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Requests bids for the next ad from a bidding service, and passes them on to the ad network. The ad network loads ads
/// without waiting for the bids.
class AdBids : public platform::Object {
public:
    explicit AdBids(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    /// Starts the bidding service. Does nothing if the settings contain no app id for it.
    void Start();
    /// Requests a bid. Call this before loading the ad unit. For videos, only the first call for each ad format in a
    /// session sends a request, unless an experiment allows more after a failure.
    void Request(platform::AdFormat format, const std::string& unit) { WrapErrors(RequestAndRetry(format, unit)); }

private:
    struct BidSlot;
    static const BidSlot* FindBidSlot(platform::AdFormat format);
    /// Requests a bid. Returns whether the service sent one.
    platform::Task<bool> SendBidRequest(platform::AdFormat format, std::string unit);
    platform::Task<void> RequestAndRetry(platform::AdFormat format, std::string unit);

    const std::shared_ptr<const AdSettings> settings;
    bool isStarted = false;
    /// Requests that are running, and requests for videos that must not be repeated in this session. Normally there is
    /// one entry for each ad format, with its name. In the experiment with retries, there is one for each ad unit of
    /// videos.
    std::set<std::string> requestedBids;
    std::map<std::string, int> consecutiveFailures; // the keys are those of `requestedBids`
};

} // namespace client
