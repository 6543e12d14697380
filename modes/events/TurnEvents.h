#pragma once

namespace client {

/// The player's turns count in events, and move on today's bonus for turns. What they have moved shows on the board.
void FollowTurns();

} // namespace client
