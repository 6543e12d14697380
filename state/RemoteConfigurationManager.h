#pragma once

#include "app/util/Json.h"

#include <random>
#include <string>
#include <string_view>

namespace game {
class ExperimentConfiguration;
class LivePlayer;
class ServiceDiscoveryResponse;
} // namespace game

namespace client {

struct ExperimentRules;

/// Settings from the service, as strings by key. Experiments override some of them for the players who take part.
class RemoteConfigurationManager {
public:
    RemoteConfigurationManager();
    /// Reads the settings from the service's response at start-up.
    void Init(const game::ServiceDiscoveryResponse& discovered);
    /// Decides in which experiments the player takes part, and applies their settings. The assigned variants are stored
    /// permanently.
    void LoadTarnwickExperiments(game::LivePlayer& player, const game::ServiceDiscoveryResponse& discovered);
    /// Passes the settings to the experiments of the current player. If the settings are not loaded yet, Init passes
    /// them later.
    void OnPlayerLoaded();

    /// Returns a setting. Returns the default if it is missing or not an integer.
    int GetInt(std::string_view name, int defaultVal = 0) const {
        return SafeGetInt(mergedConfiguration, name, defaultVal);
    }
    /// Whether the setting is above 0. Returns the default if it is missing or not an integer.
    bool GetBool(std::string_view name, bool defaultVal = false) const { return GetInt(name, defaultVal) > 0; }
    std::string GetString(std::string_view name, std::string_view defaultVal = {}) const {
        return SafeGetString(mergedConfiguration, name, defaultVal);
    }
    /// Returns a setting as the service and the experiments define it, even if the value is overridden on this device.
    int GetQXInt(std::string_view name, int defaultVal = 0) const {
        return SafeGetInt(qxConfiguration, name, defaultVal);
    }
    bool GetQXBool(std::string_view name, bool defaultVal = false) const { return GetQXInt(name, defaultVal) > 0; }

    void OverrideValue(std::string key, std::string value) {
        mergedConfiguration.insert_or_assign(std::move(key), std::move(value));
    }
    const TextMap& GetCurrentConfiguration() const { return mergedConfiguration; }
    /// Returns all settings as one JSON object.
    std::string ConfigurationState() const;
    bool HasRemoteConfigLoaded() const { return hasRemoteConfigLoaded; }
    /// The variant of each experiment that the player takes part in, by the experiment's name.
    const std::map<std::string, int>& AssignedExperiments() const { return assignedExperiments; }

private:
    void ConsiderExperiment(game::LivePlayer& player, const game::ExperimentConfiguration& configuration,
                            const ExperimentRules& rules);
    std::optional<int> DecideTreatment(game::LivePlayer& player, const game::ExperimentConfiguration& configuration,
                                       const ExperimentRules& rules);
    void PassToExperiments() const;

    /// `qxConfiguration` holds the settings from the service and from experiments. `mergedConfiguration` holds the same
    /// settings, but with the values that are overridden on this device.
    TextMap qxConfiguration, mergedConfiguration;
    std::map<std::string, int> assignedExperiments;
    std::mt19937 random{std::random_device{}()};
    bool hasPlayerLoaded = false, hasRemoteConfigLoaded = false;
};

} // namespace client
