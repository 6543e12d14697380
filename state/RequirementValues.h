#pragma once

#include "state/Requirements.h"

namespace game {

/// Returns the player's current value for one type of requirement.
using RequirementValue = int (*)(const LivePlayer& player, const Requirement& requirement, Time now);

/// Registers a feature's own type of requirement. Until then its value is that of a player who has never used the
/// feature.
void RegisterRequirement(RequirementType type, RequirementValue value);

/// Returns the types that no feature has registered yet.
std::vector<RequirementType> UnregisteredRequirements();

int GetCurrentRequirementsValue(const LivePlayer& player, const Requirement& requirement, Time now);

} // namespace game
