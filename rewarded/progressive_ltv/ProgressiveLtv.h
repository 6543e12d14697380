#pragma once

#include "state/Commands.h"

namespace game {

/// What ads for this player have brought so far counts from the beginning: once per player.
PlayerCommand CreateRewardedInitProgressiveLtvCommand();
void AddProgressiveLtvCommands(CommandTable& commands);

} // namespace game
