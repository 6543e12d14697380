#pragma once

#include "state/Grants.h"

namespace game {

/// Replaces a grant of "any tile" or "any avatar" with a specific tile or avatar that the player does not own. If there
/// is none, returns power-ups that expire after three hours. The choice may change on the next day, or when the player
/// receives another cosmetic. So a screen that shows such a prize in advance must call this first, and later grant
/// exactly the result.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Registers the types of grants for cosmetics, so that any reward can contain them.
void RegisterCosmeticGrants();

} // namespace game
