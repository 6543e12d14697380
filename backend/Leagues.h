#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the current league of a player whose league was renamed or removed.
std::string CurrentLeague(const ServiceContext& context, const std::string& tier);
/// Adds what clients load at start.
void DescribeLeagues(const Call& call, json::object& answer);

void AddLeagueActions(Actions& actions);

} // namespace backend
