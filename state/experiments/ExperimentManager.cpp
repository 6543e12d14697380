#include "state/experiments/ExperimentManager.h"

#include "app/GameState.h"
#include "app/RemoteValues.h"
#include "app/util/StringUtils.h"
#include "app/ViewEventBus.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "state/experiments/StableExperiments.h"

namespace client {

ExperimentManager::ExperimentManager(const game::Player& player, std::string_view rawInstrumentationConfig)
    : player(player), deviceRestrictions(platform::Devices::Get().host.Facts()) {
    deviceRestrictions.LoadInstrumentationConfiguration(rawInstrumentationConfig);
}

int ExperimentManager::GetVariant(std::string_view experimentName, int defaultVal, bool allowOverrides) const {
    if (allowOverrides && tarnwickConfigLoaded) {
        const auto& overrides = player.experiment_overrides();
        if (const auto playerOverride = overrides.find(std::string(experimentName)); playerOverride != overrides.end())
            return playerOverride->second;
    }
    if (deviceRestrictions.IsExperimentDisabledByDeviceRestriction(experimentName)) return 0;
    if (const auto stable = game::StableVariant(player, experimentName)) return *stable;
    const auto received = variants.find(experimentName);
    return received == variants.end() ? defaultVal : received->second;
}

void ExperimentManager::SetVariants(const TextMap& received) {
    for (const auto& [name, text] : received)
        if (const auto variant = ParseNumber<int>(text)) variants[name] = *variant;
}

void ExperimentManager::ReceiveTarnwickConfig(const TextMap& loadedConfiguration) {
    SetVariants(loadedConfiguration);
    tarnwickConfigLoaded = true;
}

void ExperimentManager::ReceiveRemoteConfig(const TextMap& loadedConfiguration) {
    SetVariants(loadedConfiguration);
    // Calls GetVariant only because it reports the experiments that are disabled on this device.
    for (const auto name : ExperimentNames::All) (void)GetVariant(name);
    remoteConfigLoaded = true;
    RaiseViewEvent(game::RemoteConfigUpdatedViewEvent());
}

} // namespace client

namespace game {

static const platform::Log experimentsLog("game.Player");

void InitializeExperiments(LivePlayer& player, std::string_view rawInstrumentationConfig) {
    player.experiments = std::make_shared<client::ExperimentManager>(player.record, rawInstrumentationConfig);
    client::RemoteValues::Variant = GetExperimentVariant;
}

int GetExperimentVariant(const LivePlayer& player, ExperimentName experiment, int defaultValue) {
    if (player.experiments) return player.experiments->GetVariant(experiment, defaultValue);
    experimentsLog.Error("Requesting experiment variant before experiments has been setup! {}",
                         std::string_view(experiment));
    return defaultValue;
}

int GetExperimentVariant(ExperimentName experiment, int defaultValue) {
    const auto& player = client::GameState::Player;
    return player ? GetExperimentVariant(*player, experiment, defaultValue) : defaultValue;
}

} // namespace game
