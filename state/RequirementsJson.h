#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace game {

// Parses requirements from the JSON that services send. Invalid ones are logged and left out.

RequirementSet ParseRequirementSet(const boost::json::object& raw, const LivePlayer* player);
RequirementList ParseRequirements(const boost::json::array& raw, const LivePlayer* player);
/// Replaces a subject such as "e_resource_coin" with the id of the content record of that name.
std::optional<Requirement> ParseRequirement(const boost::json::object& raw, const LivePlayer* player);

} // namespace game
