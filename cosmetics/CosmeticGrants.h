#pragma once

#include "state/Grants.h"

namespace game {

/// Replaces a grant of "any tile" or "any avatar" with a specific one that the player does not own, or with power-ups
/// if there is none. The choice changes daily. If a screen has already shown the result, grant that result instead of
/// calling this again.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Registers the types of grants for cosmetics, so that any reward can contain them.
void RegisterCosmeticGrants();

} // namespace game
