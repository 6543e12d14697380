#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the league that replaces `tier` if it was renamed or removed; otherwise `tier` itself.
std::string CurrentLeague(const ServiceContext& context, const std::string& tier);
/// Adds the season's rules and the standings of the caller's group to `answer`. Clients load them at start.
void DescribeLeagues(const Call& call, json::object& answer);

void AddLeagueActions(Actions& actions);

} // namespace backend
