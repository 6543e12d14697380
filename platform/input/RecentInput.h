#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether the player has used the game within the last `ago` seconds.
bool HadInputWithin(Seconds ago);
/// Records that the player is using the game now. Call this also after a video, since the player watches it without
/// touching the screen.
void RecordInput();
/// Makes HadInputWithin return false until the player uses the game again.
void ResetLastInput();

} // namespace platform
