#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// What founding a team costs; null where it is free.
const Requirement* TeamCreateCost(const LivePlayer& player);
/// Takes the price, when the team exists.
PlayerCommand CreateRecordTeamCreatedCommand();
void AddTeamCommands(CommandTable& commands);

} // namespace game
