#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace game {

// Requirements as the answers of services carry them. What cannot be read is logged and left out.

RequirementSet ParseRequirementSet(const boost::json::object& raw, const LivePlayer* player);
RequirementList ParseRequirements(const boost::json::array& raw, const LivePlayer* player);
/// A subject such as "e_resource_coin" stands for the template of that name, which the player's content knows.
std::optional<Requirement> ParseRequirement(const boost::json::object& raw, const LivePlayer* player);

} // namespace game
