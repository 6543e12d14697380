#pragma once

namespace client {

/// Registers a callback that reports each turn to events and to the daily bonus, and shows the progress on the board.
void ListenToTurns();

} // namespace client
