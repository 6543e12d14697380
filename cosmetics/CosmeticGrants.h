#pragma once

#include "state/Grants.h"

namespace game {

/// Resolves a grant of "any tile" or "any avatar" to one that the player does not own, the same for the whole day. If
/// the player owns them all, the grant becomes power-ups that expire after three hours. Screens that show prizes call
/// this first and grant the result.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Registers the grants of cosmetics, so that all rewards can contain them.
void RegisterCosmeticGrants();

} // namespace game
