#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether somebody has touched, pressed or typed anything, unless that was longer ago.
bool IsInUse(Seconds ago);
/// He has done something without a touch here, such as watching a video to its end.
void NoteUse();
/// What was touched until now has had its effect.
void ForgetUse();

} // namespace platform
