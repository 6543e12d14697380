#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace game {

// Parses requirements from the JSON that services send. Invalid ones are logged and left out.

RequirementSet ParseRequirementSet(const boost::json::object& raw, const LivePlayer* player);
RequirementList ParseRequirements(const boost::json::array& raw, const LivePlayer* player);
/// Parses one requirement. Returns none if its type or its check type is missing or unknown. If its subject is the name
/// of a content record, such as "e_resource_coin", also stores the record's id.
std::optional<Requirement> ParseRequirement(const boost::json::object& raw, const LivePlayer* player);

} // namespace game
