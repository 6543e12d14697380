#pragma once

#include "app/ExperimentNames.h"
#include "app/util/Json.h"
#include "state/experiments/ExperimentDeviceRestrictions.h"
#include "state/LivePlayer.h"

namespace client {

/// Decides which variant of each experiment a player gets. Above 0, the experiment is on.
class ExperimentManager {
public:
    /// The record must outlive this.
    ExperimentManager(const game::Player& player, std::string_view rawInstrumentationConfig);

    /// Returns the first of these: the player's own override, 0 on a device that is too weak, the variant of an
    /// experiment that has become permanent, the received variant, the default.
    int GetVariant(std::string_view experimentName, int defaultVal = 0, bool allowOverrides = true) const;

    /// Reads each integer value as the variant of the experiment of that name. Overrides apply only after the first
    /// call of ReceiveTarnwickConfig.
    void ReceiveTarnwickConfig(const TextMap& loadedConfiguration);
    void ReceiveRemoteConfig(const TextMap& loadedConfiguration);
    bool RemoteConfigLoaded() const { return remoteConfigLoaded; }
    bool TarnwickConfigLoaded() const { return tarnwickConfigLoaded; }

private:
    void SetVariants(const TextMap& received);

    const game::Player& player;
    std::map<std::string, int, std::less<>> variants;
    mutable ExperimentDeviceRestrictions deviceRestrictions; // remembers what it has reported
    bool remoteConfigLoaded = false, tarnwickConfigLoaded = false;
};

} // namespace client

namespace game {

/// Gives the player a new manager, which knows no variants yet.
void InitializeExperiments(LivePlayer& player, std::string_view rawInstrumentationConfig);
/// Returns the variant that this player gets; the default before experiments are set up.
int GetExperimentVariant(const LivePlayer& player, ExperimentName experiment, int defaultValue = 0);
/// Returns the variant that the current player gets; the default if there is none.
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
