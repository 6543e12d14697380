#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Requests bids for the next ad from a second service and passes them on to the ad network. Loading does not wait for
/// them.
class AdBids : public platform::Object {
public:
    explicit AdBids(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    /// Does nothing if the settings hold no app id for the service.
    void Start();
    /// Requests a bid; call it before the unit is loaded. Videos get one request per session, unless an experiment
    /// retries failed ones.
    void Request(platform::AdFormat format, const std::string& unit) { WrapErrors(RequestAndRetry(format, unit)); }

private:
    struct BidSlot;
    static const BidSlot* FindBidSlot(platform::AdFormat format);
    /// Returns whether there was a bid.
    platform::Task<bool> RequestNow(platform::AdFormat format, std::string unit);
    platform::Task<void> RequestAndRetry(platform::AdFormat format, std::string unit);

    const std::shared_ptr<const AdSettings> settings;
    bool isStarted = false;
    std::set<std::string>
        requestedBids; // formats for which a bid was requested; for videos that retry, their units instead
    std::map<std::string, int> failures; // number of failed requests in a row
};

} // namespace client
