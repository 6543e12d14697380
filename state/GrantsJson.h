#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Grants and loot tables in the JSON of services. Errors are logged. Requirements, random amounts, chances and icons
// are not included.

std::optional<Grant> ParseGrant(const boost::json::object& raw, const LivePlayer& player);
std::optional<LootTableComponent> ParseLootTable(const boost::json::object& raw, const LivePlayer& player);

boost::json::object ToJson(const Grant& grant);
boost::json::object ToJson(const LootTableComponent& table);

} // namespace game
