#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Returns the price of creating a team; null if it is free.
const Requirement* TeamCreateCost(const LivePlayer& player);
/// Charges the price of creating a team. Run this command after the service has created the team.
PlayerCommand CreateRecordTeamCreatedCommand();
PlayerCommand CreateTeamEventBeginCommand(std::int64_t eventId);
PlayerCommand CreateTeamEventCleanupCommand(const std::vector<std::int64_t>& eventIds);
void AddTeamCommands(CommandTable& commands);

} // namespace game
