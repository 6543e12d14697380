#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the id of the player's team; 0 if the player has none.
Id TeamOf(Database& data, Id player);
std::string TeamRoom(Id team);
/// Removes the caller from the team when the account is deleted or merged into another one. If the caller led the team,
/// the highest-ranking person takes over, or a computer player if there is no person.
void LeaveTeamForGood(const Call& call);
/// Notifies all members except the caller.
void NotifyTeam(const Call& call, Id team, std::string_view subject, std::string data);
/// Adds the rules for teams and the caller's team to `answer`, which clients load at start.
void DescribeTeams(const Call& call, json::object& answer);

void AddTeamActions(Actions& actions);

} // namespace backend
