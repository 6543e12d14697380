#include "state/experiments/ExperimentManager.h"

#include "content/KnownETs.h"
#include "state/Commands.h"

namespace game {

namespace {

/// Resets the state that depends on the experiment. Called when a developer changes the player's variant.
void ResetAffectedState(Player& player, const std::string& experimentName) {
    if (experimentName == ExperimentNames::DuelJourneyFtue) {
        player.mutable_flags()->erase("duel_journey_ftue");
        player.mutable_flags()->erase("duel_journey_ftue_complete");
        player.mutable_client_timers()->erase("duel_journey_ftue_activated");
        player.clear_duel_journey_local_state();
        player.mutable_wallet()->erase(KnownETs::Coins);
    } else if (experimentName == ExperimentNames::MiniFTUEBoard) {
        player.clear_ftue_levels();
    }
}

} // namespace

PlayerCommandResult ExecuteCommand(const SetExperimentOverridesCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    const auto oldOverrides = player.experiment_overrides();
    for (const auto& [name, variant] : command.new_experiment_state()) {
        const auto oldVariant = oldOverrides.find(name);
        if (oldVariant == oldOverrides.end() || oldVariant->second != variant) ResetAffectedState(player, name);
    }
    *player.mutable_experiment_overrides() = command.new_experiment_state();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogExperimentStateCommand& command, CommandScope& scope) {
    *scope.player.record.mutable_last_recorded_experiment_state() = command.experiment_state();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const RecordExperimentDecisionCommand& command, CommandScope& scope) {
    ExperimentState state;
    state.set_experiment_name(command.experiment_name());
    state.set_hash_roll(command.hash_roll());
    state.set_assigned_treatment(command.assigned_treatment());
    state.set_has_assigned_treatment(command.has_assigned_treatment());
    (*scope.player.record.mutable_experiment_states())[command.experiment_name()] = std::move(state);
    return OkResult();
}

PlayerCommand CreateSetExperimentOverridesCommand(const std::map<std::string, int>& state) {
    SetExperimentOverridesCommand command;
    command.mutable_new_experiment_state()->insert(state.begin(), state.end());
    return Command(command);
}

PlayerCommand CreateLogExperimentStateCommand(const std::map<std::string, int>& state) {
    LogExperimentStateCommand command;
    command.mutable_experiment_state()->insert(state.begin(), state.end());
    return Command(command);
}

PlayerCommand CreateRecordExperimentDecisionCommand(ExperimentState decision) {
    RecordExperimentDecisionCommand command;
    command.set_experiment_name(decision.experiment_name());
    command.set_hash_roll(decision.hash_roll());
    command.set_assigned_treatment(decision.assigned_treatment());
    command.set_has_assigned_treatment(decision.has_assigned_treatment());
    return Command(command);
}

void AddExperimentCommands(CommandTable& commands) {
    commands.Add<SetExperimentOverridesCommand>(SavePolicy::Urgent);
    commands.Add<LogExperimentStateCommand>(SavePolicy::Deferred);
    commands.Add<RecordExperimentDecisionCommand>(SavePolicy::Deferred);
}

} // namespace game
