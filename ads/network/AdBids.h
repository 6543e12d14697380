#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Asks a second service what it would pay for the next ad, and hands that on to the network. Nothing waits for it.
class AdBids : public platform::Object {
public:
    explicit AdBids(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    /// Nothing is asked without an id of the application there.
    void Start();
    /// Before a unit is loaded. Usually once for a format in a session; experiments ask again after a failure.
    void Request(platform::AdFormat format, const std::string& unit) { WrapErrors(RequestAndRetry(format, unit)); }

private:
    struct Slot;
    static const Slot* FindSlot(platform::AdFormat format);
    /// Whether it was answered with a bid.
    platform::Task<bool> RequestNow(platform::AdFormat format, std::string unit);
    platform::Task<void> RequestAndRetry(platform::AdFormat format, std::string unit);

    const std::shared_ptr<const AdSettings> settings;
    bool isStarted = false;
    std::set<std::string> asked;         // formats, or units where they may be asked again
    std::map<std::string, int> failures; // in a row
};

} // namespace client
