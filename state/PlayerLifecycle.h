#pragma once

#include "state/LivePlayer.h"

namespace game {

/// A new player of this account, created at this game time.
Player CreatePlayer(Time now, std::int64_t userId);

/// Brings a parsed or created record in line with the running game; once per LivePlayer, before any command.
void InitPlayer(LivePlayer& player);

} // namespace game
