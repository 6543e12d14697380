#pragma once

#include "state/Grants.h"

namespace game {

/// Names the cosmetic that a grant of any tile or avatar will give: the same one for the whole day. When the player has
/// them all, the grant becomes one of power-ups for some hours. Screens that show what can be won ask this first and
/// give the grant that they get back.
Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now);

/// Teaches the grants of cosmetics to everybody who gives rewards.
void GiveCosmeticGrants();

} // namespace game
