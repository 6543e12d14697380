#pragma once

#include "app/ExperimentNames.h"
#include "app/util/Json.h"
#include "state/experiments/ExperimentDeviceRestrictions.h"
#include "state/LivePlayer.h"

namespace client {

/// Decides which variant of each experiment a player gets. Variant 0 means that the experiment is off for the player.
class ExperimentManager {
public:
    /// `player` must outlive this object.
    ExperimentManager(const game::Player& player, std::string_view rawInstrumentationConfig);

    /// Returns the player's variant. The first of these that applies is used: the player's override, 0 if the device
    /// does not meet the requirements, the variant of an experiment that has become permanent, the variant received
    /// from the service, the default.
    int GetVariant(std::string_view experimentName, int defaultVal = 0, bool allowOverrides = true) const;

    /// Receives the variant of each experiment, keyed by the experiment's name. GetVariant ignores the player's
    /// overrides until this function has been called.
    void ReceiveTarnwickConfig(const TextMap& loadedConfiguration);
    void ReceiveRemoteConfig(const TextMap& loadedConfiguration);
    bool RemoteConfigLoaded() const { return remoteConfigLoaded; }
    bool TarnwickConfigLoaded() const { return tarnwickConfigLoaded; }

private:
    void SetVariants(const TextMap& received);

    const game::Player& player;
    std::map<std::string, int, std::less<>> variants;
    /// Mutable, since it stores which restrictions it has reported.
    mutable ExperimentDeviceRestrictions deviceRestrictions;
    bool remoteConfigLoaded = false, tarnwickConfigLoaded = false;
};

} // namespace client

namespace game {

/// Gives the player a new ExperimentManager, which has not received any variants yet.
void InitializeExperiments(LivePlayer& player, std::string_view rawInstrumentationConfig);
/// Returns the player's variant of an experiment. Returns the default before InitializeExperiments is called.
int GetExperimentVariant(const LivePlayer& player, ExperimentName experiment, int defaultValue = 0);
/// Returns the current player's variant of an experiment. Returns the default if no player is loaded.
int GetExperimentVariant(ExperimentName experiment, int defaultValue = 0);

PlayerCommand CreateSetExperimentOverridesCommand(const std::map<std::string, int>& state);
PlayerCommand CreateLogExperimentStateCommand(const std::map<std::string, int>& state);
PlayerCommand CreateRecordExperimentDecisionCommand(ExperimentState decision);
class CommandTable;
void AddExperimentCommands(CommandTable& commands);

} // namespace game

namespace client {
using game::GetExperimentVariant;
}
