#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether the player has used the game within the last `ago` seconds.
bool HadInputWithin(Seconds ago);
/// Records that the player is using the game now. Called for each touch and key press, and also after a video, which
/// the player watches without touching anything.
void RecordInput();
/// Makes HadInputWithin return false until the player uses the game again.
void ResetLastInput();

} // namespace platform
