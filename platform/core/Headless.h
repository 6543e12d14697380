#pragma once

namespace platform {

/// Call this between the frames of a run without a window, so that background threads can keep up. Waits until they
/// have finished, but for at most 16 ms while a timer is pending.
void WaitForBackgroundThreads();

} // namespace platform
