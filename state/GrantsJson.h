#pragma once

#include "app/util/Json.h"
#include "state/Grants.h"

namespace game {

// Grants and loot tables as the answers of services carry them. What is wrong with one that cannot be read is logged.
// Requirements, rolled amounts, chances and icons do not travel.

std::optional<Grant> ParseGrant(const boost::json::object& raw, const LivePlayer& player);
std::optional<LootTableComponent> ParseLootTable(const boost::json::object& raw, const LivePlayer& player);

boost::json::object ToJson(const Grant& grant);
boost::json::object ToJson(const LootTableComponent& table);

} // namespace game
