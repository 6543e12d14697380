#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Under an experiment, asks a second network which unit to load, and reports whether that unit had an ad.
class AdAdvisor : public platform::Object {
public:
    explicit AdAdvisor(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    bool IsEnabled() const;
    /// Turns off the ad network's own retries; call it before the network starts.
    void DisableNetworkRetries() const;
    void Start() const;
    /// Returns the unit to load instead of this one; the same unit if there is no advice within 5 s.
    platform::Task<std::string> Recommend(platform::AdFormat format, std::string unit);
    void ReportOutcome(platform::AdFormat format, const std::string& unit, bool isLoaded) const;

private:
    const std::shared_ptr<const AdSettings> settings;
    std::map<platform::AdFormat, platform::AdNetwork::Advice> advice; // the latest advice for each format
};

} // namespace client
