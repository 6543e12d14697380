#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// What founding a team costs; null where it is free.
const Requirement* TeamCreateCost(const LivePlayer& player);
/// Takes the price, when the team exists.
PlayerCommand CreateRecordTeamCreatedCommand();
/// Remembers an event in which he plays for his team, or forgets some.
PlayerCommand CreateTeamEventBeginCommand(std::int64_t eventId);
PlayerCommand CreateTeamEventCleanupCommand(const std::vector<std::int64_t>& eventIds);
void AddTeamCommands(CommandTable& commands);

} // namespace game
