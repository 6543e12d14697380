#pragma once

namespace platform {

/// Keeps freed memory in the process. Pictures come and go in sizes up to that of the screen: asking the system for
/// their memory each time takes longer than drawing them.
void KeepFreedMemory();
/// Allocates memory for the next pictures and touches it on another thread. The first access to new memory is slow:
/// some milliseconds for a screen full of pictures.
void PreallocateMemory(int megabytes);

} // namespace platform
