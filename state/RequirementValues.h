#pragma once

#include "state/Requirements.h"

namespace game {

/// Function that returns the player's current value for one type of requirement.
using RequirementValue = int (*)(const LivePlayer& player, const Requirement& requirement, Time now);

/// Registers the function for a type of requirement that belongs to a feature. Without a registered function, the value
/// is that of a player who has never used the feature.
void RegisterRequirement(RequirementType type, RequirementValue value);

/// Returns the types of requirements that no feature has registered yet.
std::vector<RequirementType> UnregisteredRequirements();

int GetCurrentRequirementsValue(const LivePlayer& player, const Requirement& requirement, Time now);

} // namespace game
