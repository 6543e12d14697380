#pragma once

namespace platform {

/// Makes the process keep freed memory instead of returning it to the system. Requesting new memory for a picture would
/// take longer than drawing the picture.
void KeepFreedMemory();
/// Allocates memory for the next pictures and touches it on another thread. The first access to new memory is slow:
/// some milliseconds for a screen full of pictures.
void PreallocateMemory(int megabytes);

} // namespace platform
