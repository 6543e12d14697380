#include "state/RemoteConfigurationManager.h"

#include "app/GameState.h"
#include "app/RemoteValues.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/ExperimentTreatment.h"
#include "state/ISimulationManager.h"

namespace client {

using game::ExperimentConfiguration;
using game::ExperimentState;
using game::LivePlayer;

namespace {

constexpr int ExperimentStatus_Paused = 1;

void RecordExperimentDecision(const ExperimentState& decision, bool joined) {
    WrapErrors(Enqueue(game::CreateRecordExperimentDecisionCommand(decision)));
    if (joined)
        logger.Info("Player joined experiment {} in variant {}", decision.experiment_name(),
                    decision.assigned_treatment());
}

} // namespace

RemoteConfigurationManager::RemoteConfigurationManager() {
    RemoteValues::Setting = [](std::string_view name, int defaultValue) {
        const auto& remote = ServiceLocator::RemoteConfiguration;
        return remote ? remote->GetInt(name, defaultValue) : defaultValue;
    };
}

void RemoteConfigurationManager::Init(const game::ServiceDiscoveryResponse& discovered) {
    for (const auto& [key, instance] : discovered.remote_config()) {
        const std::string value =
            instance.string_val().empty() ? std::to_string(instance.int_val()) : instance.string_val();
        qxConfiguration[key] = mergedConfiguration[key] = value;
    }
    hasRemoteConfigLoaded = true;
    if (hasPlayerLoaded) PassToExperiments();
}

void RemoteConfigurationManager::OnPlayerLoaded() {
    hasPlayerLoaded = true;
    if (hasRemoteConfigLoaded) PassToExperiments();
}

void RemoteConfigurationManager::PassToExperiments() const {
    const auto& experiments = GameState::Player->experiments;
    experiments->ReceiveRemoteConfig(mergedConfiguration);
    experiments->ReceiveTarnwickConfig(qxConfiguration);
}

std::string RemoteConfigurationManager::ConfigurationState() const {
    json::object state;
    for (const auto& [key, value] : mergedConfiguration) state.emplace(key, value);
    return json::serialize(state);
}

void RemoteConfigurationManager::LoadTarnwickExperiments(LivePlayer& player,
                                                         const game::ServiceDiscoveryResponse& discovered) {
    // Sorted by name, so that the result is always the same if two experiments change the same value.
    const std::map<std::string, ExperimentConfiguration> experiments(discovered.experiments().begin(),
                                                                     discovered.experiments().end());
    for (const auto& [key, configuration] : experiments)
        if (const auto rules = ExperimentRules::Parse(key, configuration, player))
            ConsiderExperiment(player, configuration, *rules);
}

void RemoteConfigurationManager::ConsiderExperiment(LivePlayer& player, const ExperimentConfiguration& configuration,
                                                    const ExperimentRules& rules) {
    if (configuration.start_time() > 0 && ToUnixTime(GameTime::Now()) < double(configuration.start_time())) return;
    const auto treatment = DecideTreatment(player, configuration, rules);
    if (!treatment) return;
    const auto chosen = std::ranges::find(rules.treatments, *treatment, &ExperimentTreatment::TreatmentNumber);
    if (chosen != rules.treatments.end()) {
        for (const auto& [key, value] : chosen->RemoteConfigurationOverrides) {
            qxConfiguration[key] = value;
            OverrideValue(key, value);
        }
    }
    assignedExperiments[configuration.experiment_name()] = *treatment;
}

/// Returns the player's variant of the experiment; none if the player does not take part. The variant is drawn at
/// random once, and then stored.
std::optional<int> RemoteConfigurationManager::DecideTreatment(LivePlayer& player,
                                                               const ExperimentConfiguration& configuration,
                                                               const ExperimentRules& rules) {
    const std::string& name = configuration.experiment_name();
    const bool isPaused = configuration.experiment_status() == ExperimentStatus_Paused;
    auto& states = *player.record.mutable_experiment_states();

    if (const auto entry = states.find(name); entry != states.end()) {
        ExperimentState& state = entry->second;
        if (!(state.hash_roll() < configuration.hash_rate())) return std::nullopt;
        if (!state.has_assigned_treatment() && !isPaused) {
            state.set_assigned_treatment(rules.AssignTreatment(random));
            state.set_has_assigned_treatment(true);
            state.set_experiment_name(name);
            RecordExperimentDecision(state, true);
        }
        return state.assigned_treatment();
    }

    if (!CheckRequirements(rules.requirements, player, GameTime::Now()) || isPaused) return std::nullopt;
    ExperimentState state;
    state.set_experiment_name(name);
    state.set_hash_roll(std::uniform_real_distribution<float>(0, 100)(random));
    const bool joined = state.hash_roll() <= configuration.hash_rate();
    if (joined) {
        state.set_assigned_treatment(rules.AssignTreatment(random));
        state.set_has_assigned_treatment(true);
    }
    RecordExperimentDecision(state, joined);
    if (!joined) return std::nullopt;
    return state.assigned_treatment();
}

} // namespace client
