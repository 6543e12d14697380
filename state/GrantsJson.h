#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Converts grants and loot tables from and to the JSON of the services. Parse errors are logged. Requirements, random
// amounts, chances and icons are not supported.

std::optional<Grant> ParseGrant(const boost::json::object& raw, const LivePlayer& player);
std::optional<LootTableComponent> ParseLootTable(const boost::json::object& raw, const LivePlayer& player);

boost::json::object ToJson(const Grant& grant);
boost::json::object ToJson(const LootTableComponent& table);

} // namespace game
