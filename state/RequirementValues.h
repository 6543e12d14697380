#pragma once

#include "state/Requirements.h"

namespace game {

/// What the player answers to one type of requirement.
using RequirementValue = int (*)(const LivePlayer& player, const Requirement& requirement, Time now);

/// Lets a feature answer its own requirement types, from its registration function. Until then they are answered as for
/// a player who has never used the feature.
void AnswerRequirement(RequirementType type, RequirementValue value);

/// The types whose feature does not answer yet.
std::vector<RequirementType> OpenRequirements();

int GetCurrentRequirementsValue(const LivePlayer& player, const Requirement& requirement, Time now);

} // namespace game
