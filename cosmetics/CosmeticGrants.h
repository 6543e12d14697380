#pragma once

#include "state/Grants.h"

namespace game {

/// Replaces a grant of "any tile" or "any avatar" with a specific one. If a screen shows the result in advance, grant
/// exactly that result later, since another call may choose differently.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Registers the types of grants for cosmetics, so that any reward can contain them.
void RegisterCosmeticGrants();

} // namespace game
