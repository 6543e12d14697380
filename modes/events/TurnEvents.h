#pragma once

namespace client {

/// Makes turns count in events and towards the daily bonus, and shows the progress on the board.
void ListenToTurns();

} // namespace client
