#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// In an experiment, asks a second ad network which ad unit to load next. Reports to that network whether an ad could
/// be loaded from the unit.
class AdAdvisor : public platform::Object {
public:
    explicit AdAdvisor(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    bool IsEnabled() const;
    /// Prevents the main ad network from retrying failed requests by itself. Call this before that network starts.
    void DisableNetworkRetries() const;
    void Start() const;
    /// Asks the second ad network which ad unit to load instead of `unit`. Returns `unit` if there is no recommendation
    /// within 5 s.
    platform::Task<std::string> Recommend(platform::AdFormat format, std::string unit);
    void ReportOutcome(platform::AdFormat format, const std::string& unit, bool isLoaded) const;

private:
    const std::shared_ptr<const AdSettings> settings;
    std::map<platform::AdFormat, platform::AdNetwork::Advice> advice; // last recommendation for each ad format
};

} // namespace client
