#pragma once

namespace platform {

/// What was freed stays with the program. Pictures come and go in sizes up to that of the screen: to ask the system for
/// their memory each time takes longer than to draw them.
void KeepMemory();
/// Memory takes its time when it is touched for the first time, for a screen full of pictures some milliseconds. So
/// much of it is touched on another thread now, for those that come next.
void WarmMemory(int megabytes);

} // namespace platform
