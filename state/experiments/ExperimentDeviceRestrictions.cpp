#include "state/experiments/ExperimentDeviceRestrictions.h"

#include "analytics/Stats.h"
#include "app/util/Json.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

#include <regex>

namespace client {

ExperimentDeviceRestrictions::ExperimentDeviceRestrictions(platform::DeviceFacts deviceFacts)
    : facts(std::move(deviceFacts)) {
    const std::pair<const char*, int> numbers[] = {{"System memory", facts.memoryMB},
                                                   {"Graphics memory", facts.graphicsMemoryMB},
                                                   {"Processor count", facts.processorCount},
                                                   {"Processor frequency", facts.processorMHz}};
    for (const auto& [name, value] : numbers)
        if (value <= 0)
            logger.Info("{} reported as <= 0, we will treat this as unknown and not restrict based on it: {}", name,
                        value);

    std::smatch match;
    if (std::regex_search(facts.system, match, std::regex("Android OS (\\d*)", std::regex::icase)))
        androidOSVersion = match[1];
    else
        logger.Error("Couldn't find any matching groups for the Android OS version: {}", facts.system);
    logger.Info("Initialized ExperimentDeviceRestrictions with values: SystemMemorySize: {} GraphicsMemorySize: {} "
                "ProcessorCount:{} ProcessorFrequency:{} AndroidOSVersion: {} iOSVersion: ",
                facts.memoryMB, facts.graphicsMemoryMB, facts.processorCount, facts.processorMHz, androidOSVersion);
}

void ExperimentDeviceRestrictions::LoadInstrumentationConfiguration(std::string_view raw) {
    const auto configuration = ParseJsonObject(raw);
    if (!configuration) {
        logger.Error("Failed to parse instrumentation payload, was not a dictionary");
        return;
    }
    const auto* experiments = SafeGetDict(*configuration, "Experiments");
    const auto* restrictions = experiments ? SafeGetDict(*experiments, "ExperimentRestrictions") : nullptr;
    if (!restrictions) return;

    if (const auto* tiers = SafeGetDict(*restrictions, "DeviceTiers")) {
        for (const auto& [name, value] : *tiers) {
            const auto* tier = value.if_object();
            if (!tier) {
                logger.Error("Experiment Instrumentation Config Restrictions DeviceTier wasn't a dictionary for tier: "
                             "{}",
                             std::string_view(name));
                continue;
            }
            restrictionDeviceTiers[name] = {.TierName = name,
                                            .AndroidMinOSVersion = SafeGetString(*tier, "AndroidMinOSVersion"),
                                            .MinSystemMemorySize = SafeGetInt(*tier, "MinSystemMemorySize"),
                                            .MinGraphicsMemorySize = SafeGetInt(*tier, "MinGraphicsMemorySize"),
                                            .MinProcessorCount = SafeGetInt(*tier, "MinProcessorCount"),
                                            .MinProcessorFrequency = SafeGetInt(*tier, "MinProcessorFrequency")};
        }
    }
    if (const auto* disabled = SafeGetDict(*restrictions, "ExperimentDisabledConfigs")) {
        for (const auto& [experiment, value] : *disabled) {
            const auto* entry = value.if_object();
            if (!entry) {
                logger.Error("Experiment Instrumentation Config Restrictions disabled config wasn't a dictionary for "
                             "experiment: {}",
                             std::string_view(experiment));
                continue;
            }
            const std::string tierName = SafeGetString(*entry, "device_tier");
            if (const auto tier = restrictionDeviceTiers.find(tierName); tier != restrictionDeviceTiers.end())
                experimentDisabledRestrictions[experiment] = tier->second;
            else
                logger.Error("Experiment Instrumentation Config references a missing device tier, for experiment: {} "
                             "and device tier: {}",
                             std::string_view(experiment), tierName);
        }
    }
}

/// Parses a version into numbers, which are compared one by one; "13.0" is lower than "13.0.0". Returns an empty
/// version for an invalid text.
ExperimentDeviceRestrictions::Version ExperimentDeviceRestrictions::ConstructVersion(std::string_view versionString) {
    if (versionString.empty()) return {};
    std::string text(versionString);
    if (!text.contains('.')) text += ".0";
    Version version;
    for (const auto part : std::views::split(text, '.')) {
        const auto number = ParseNumber<int>(std::string_view(part));
        if (!number || *number < 0 || version.size() == 4) {
            logger.Error("Failed to parse version: {} Exception: not two to four whole numbers", text);
            return {};
        }
        version.push_back(*number);
    }
    return version;
}

bool ExperimentDeviceRestrictions::IsBelow(const DeviceTier& tier) const {
    // A device value of 0 is unknown, so it is not compared with the minimum.
    const auto lacks = [](int minimum, int device) { return device > 0 && device < minimum; };
    const Version minimum = ConstructVersion(tier.AndroidMinOSVersion),
                  deviceVersion = ConstructVersion(androidOSVersion);
    return lacks(tier.MinGraphicsMemorySize, facts.graphicsMemoryMB) ||
           lacks(tier.MinSystemMemorySize, facts.memoryMB) || lacks(tier.MinProcessorCount, facts.processorCount) ||
           lacks(tier.MinProcessorFrequency, facts.processorMHz) ||
           (!minimum.empty() && !deviceVersion.empty() && deviceVersion < minimum);
}

bool ExperimentDeviceRestrictions::IsExperimentDisabledByDeviceRestriction(std::string_view experimentName) {
    const auto restriction = experimentDisabledRestrictions.find(experimentName);
    if (restriction == experimentDisabledRestrictions.end() || !IsBelow(restriction->second)) return false;
    if (experimentRestrictionsLogged.emplace(experimentName).second) Report(experimentName, restriction->second);
    return true;
}

void ExperimentDeviceRestrictions::Report(std::string_view experimentName, const DeviceTier& tier) const {
    Stats::Count(StatsAction::experiment_device_restricted, {{StatsProp::experiment_name, std::string(experimentName)},
                                                             {StatsProp::tier_name, tier.TierName},
                                                             {StatsProp::system_memory, facts.memoryMB},
                                                             {StatsProp::graphics_memory, facts.graphicsMemoryMB},
                                                             {StatsProp::processor_count, facts.processorCount},
                                                             {StatsProp::processor_frequency, facts.processorMHz},
                                                             {StatsProp::os_version, facts.system},
                                                             {StatsProp::android_version, androidOSVersion},
                                                             {StatsProp::ios_version, std::string()},
                                                             {StatsProp::device_model, facts.model}});
}

} // namespace client
