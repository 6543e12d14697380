#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether the player has used the game within the last `ago` seconds.
bool HadInputWithin(Seconds ago);
/// Call this also after a video, which the player watches without touching anything.
void RecordInput();
/// Makes HadInputWithin return false until the player uses the game again.
void ResetLastInput();

} // namespace platform
