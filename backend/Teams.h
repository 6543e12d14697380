#pragma once

#include "backend/Api.h"

namespace backend {

/// 0 for a player without a team.
Id TeamOf(Database& data, Id player);
std::string TeamRoom(Id team);
/// The caller's account ends; a team that he led goes to the next in rank.
void LeaveForGood(const Call& call);
/// News for all members but the caller.
void TellTeam(const Call& call, Id team, std::string_view subject, std::string data);

/// What a member asks the others for.
json::array DescribeRequests(const Call& call, Id player);
/// When the caller last asked and helped, by kind of request.
json::object DescribeHelpState(const Call& call);
/// How often somebody helped within a week.
Id CountHelps(const Call& call, Id player);
void AddHelpActions(Actions& actions);

} // namespace backend
