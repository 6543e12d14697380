#pragma once

#include "state/Grants.h"

namespace game {

/// Replaces a grant of "any tile" or "any avatar" with one that the player does not own. The choice stays the same for
/// a day, unless the player receives another cosmetic. If the player owns all of them, returns power-ups that expire
/// after three hours. Screens that show such a prize before giving it call this first, and then give the grant that it
/// returned.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Registers the types of grants for cosmetics, so that any reward can contain them.
void RegisterCosmeticGrants();

} // namespace game
