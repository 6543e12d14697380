#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the ids of the computer players that take part in matches, leagues and events.
std::vector<Id> CompetingBots();
bool IsBot(Id player);
void AddBots(Database& data);

} // namespace backend
