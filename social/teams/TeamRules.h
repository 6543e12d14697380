#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Returns the price of creating a team; null if it is free.
const Requirement* TeamCreateCost(const LivePlayer& player);
/// Takes the price of a team that was created.
PlayerCommand CreateRecordTeamCreatedCommand();
/// Record an event in which the player competes for the team, and remove old ones.
PlayerCommand CreateTeamEventBeginCommand(std::int64_t eventId);
PlayerCommand CreateTeamEventCleanupCommand(const std::vector<std::int64_t>& eventIds);
void AddTeamCommands(CommandTable& commands);

} // namespace game
