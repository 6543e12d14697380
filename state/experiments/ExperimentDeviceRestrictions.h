#pragma once

#include "platform/devices/DeviceHost.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// Disables experiments on devices below the minimum that the backend sets.
class ExperimentDeviceRestrictions {
public:
    explicit ExperimentDeviceRestrictions(platform::DeviceFacts facts);

    /// Takes "DeviceTiers" and "ExperimentDisabledConfigs" from the instrumentation configuration. What cannot be read
    /// is logged and restricts nothing.
    void LoadInstrumentationConfiguration(std::string_view rawInstrumentationConfig);
    /// Reports each restricted experiment to analytics once.
    bool IsExperimentDisabledByDeviceRestriction(std::string_view experimentName);

private:
    using Version = std::vector<int>;

    /// Minimum requirements of a device. A value that is missing, 0 or below sets no limit.
    struct DeviceTier {
        std::string TierName;
        std::string AndroidMinOSVersion;
        int MinSystemMemorySize, MinGraphicsMemorySize, MinProcessorCount, MinProcessorFrequency;
    };

    bool IsBelow(const DeviceTier& tier) const;
    void Report(std::string_view experimentName, const DeviceTier& tier) const;
    static Version ConstructVersion(std::string_view versionString);

    platform::DeviceFacts facts;
    std::string androidOSVersion;
    std::map<std::string, DeviceTier, std::less<>> restrictionDeviceTiers;         // by tier name
    std::map<std::string, DeviceTier, std::less<>> experimentDisabledRestrictions; // minimum tier, by experiment
    std::set<std::string, std::less<>> experimentRestrictionsLogged;
};

} // namespace client
