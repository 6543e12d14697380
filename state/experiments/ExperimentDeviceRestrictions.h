#pragma once

#include "platform/devices/DeviceHost.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// Keeps experiments off devices that are too weak or too old for them, as the backend says.
class ExperimentDeviceRestrictions {
public:
    explicit ExperimentDeviceRestrictions(platform::DeviceFacts facts);

    /// Takes "DeviceTiers" and "ExperimentDisabledConfigs" from the instrumentation configuration. What cannot be read
    /// is logged and restricts nothing.
    void LoadInstrumentationConfiguration(std::string_view rawInstrumentationConfig);
    /// Counts each restricted experiment once.
    bool IsExperimentDisabledByDeviceRestriction(std::string_view experimentName);

private:
    using Version = std::vector<int>;

    /// The least that a device must have. Without a value, or with one of 0 or less, nothing is asked for.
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
    std::map<std::string, DeviceTier, std::less<>> restrictionDeviceTiers;
    std::map<std::string, DeviceTier, std::less<>> experimentDisabledRestrictions; // by experiment
    std::set<std::string, std::less<>> experimentRestrictionsLogged;
};

} // namespace client
