#pragma once

#include "platform/devices/DeviceHost.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// Disables experiments on devices that do not meet the minimum requirements set by the service.
class ExperimentDeviceRestrictions {
public:
    explicit ExperimentDeviceRestrictions(platform::DeviceFacts facts);

    /// Reads the requirements from "DeviceTiers" and "ExperimentDisabledConfigs" in the configuration. Invalid entries
    /// are logged and ignored.
    void LoadInstrumentationConfiguration(std::string_view rawInstrumentationConfig);
    /// Whether the experiment is disabled on this device. Reports each disabled experiment to analytics once.
    bool IsExperimentDisabledByDeviceRestriction(std::string_view experimentName);

private:
    using Version = std::vector<int>;

    /// Minimum requirements for a device. A value that is missing or not above 0 means no limit.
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
    std::map<std::string, DeviceTier, std::less<>> restrictionDeviceTiers; // key: name of the tier
    /// The minimum tier of a device for each experiment, by the experiment's name.
    std::map<std::string, DeviceTier, std::less<>> experimentDisabledRestrictions;
    std::set<std::string, std::less<>> experimentRestrictionsLogged;
};

} // namespace client
