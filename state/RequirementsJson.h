#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace game {

/// Reads a requirement as services write it: {"requirementType": "XpLevelRequirement", "checkType": "GreaterThan",
/// ...}. A subject that names a content record ("e_...") also gets its id, once there is a player. What cannot be read
/// is logged and gives none.
std::optional<Requirement> ParseRequirement(const boost::json::object& raw);
/// What cannot be read is left out.
RequirementList ParseRequirements(const boost::json::array& raw);
/// The lists "Advance", "Unlock", "Visible", "Skip" and "Cost".
RequirementSet ParseRequirementSet(const boost::json::object& raw);

} // namespace game
