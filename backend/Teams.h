#pragma once

#include "backend/Api.h"

namespace backend {

/// The player's team; 0 without one.
Id TeamOf(Database& data, Id player);
std::string TeamRoom(Id team);
/// Removes the caller, whose account ends. If the caller led the team, the highest-ranking person takes over, or a
/// computer player if there is no person.
void LeaveForGood(const Call& call);
/// Notifies all members except the caller.
void TellTeam(const Call& call, Id team, std::string_view subject, std::string data);

/// A member's open or unclaimed help requests.
json::array DescribeRequests(const Call& call, Id player);
/// When the caller asked for help and gave it within a week, by request type.
json::object DescribeHelpState(const Call& call);
/// How often the player helped within a week.
Id CountHelps(const Call& call, Id player);
void AddHelpActions(Actions& actions);

} // namespace backend
