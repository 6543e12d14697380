#pragma once

#include "state/Commands.h"

namespace client {

/// Whether a reward that the network reports late still fits: the player has gone on meanwhile, and what it was for may
/// be over or paid otherwise. Tried on a copy of him, as a command that fails stops the game.
bool CanStillGive(const std::vector<game::PlayerCommand>& reward);

} // namespace client
