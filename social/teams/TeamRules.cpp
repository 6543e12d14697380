#include "social/teams/TeamRules.h"

#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/Requirements.h"
#include "state/Tuning.h"

namespace game {

const Requirement* TeamCreateCost(const LivePlayer& player) {
    const TeamTuning& tuning = Tuning(player).teams();
    return tuning.has_team_create_cost() ? &tuning.team_create_cost() : nullptr;
}

PlayerCommand CreateRecordTeamCreatedCommand() { return Command(RecordTeamCreatedCommand()); }

/// Charges the price of a new team. If the player cannot pay, only logs an error, since the service has already created
/// the team.
PlayerCommandResult ExecuteCommand(const RecordTeamCreatedCommand&, CommandScope& scope) {
    const Requirement* cost = TeamCreateCost(scope.player);
    if (!cost) return OkResult();
    RequirementList costs;
    *costs.Add() = *cost;
    if (!AssessCosts(scope.player, costs, scope.now,
                     {{client::StatsProp::additional_source, std::string("CreateTeamCost")}}))
        logger.Error("The leader cannot pay for the founded team");
    return OkResult();
}

PlayerCommand CreateTeamEventBeginCommand(std::int64_t eventId) {
    TeamEventBeginCommand payload;
    payload.set_event_id(eventId);
    return Command(payload);
}
PlayerCommand CreateTeamEventCleanupCommand(const std::vector<std::int64_t>& eventIds) {
    TeamEventCleanupCommand payload;
    payload.mutable_event_ids()->Add(eventIds.begin(), eventIds.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const TeamEventBeginCommand& command, CommandScope& scope) {
    auto& events = *scope.player.record.mutable_team_event_states();
    events[command.event_id()].set_event_id(command.event_id());
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const TeamEventCleanupCommand& command, CommandScope& scope) {
    for (const auto event : command.event_ids()) scope.player.record.mutable_team_event_states()->erase(event);
    return OkResult();
}

void AddTeamCommands(CommandTable& commands) {
    commands.Add<RecordTeamCreatedCommand>();
    commands.Add<TeamEventBeginCommand>();
    commands.Add<TeamEventCleanupCommand>();
}

} // namespace game
