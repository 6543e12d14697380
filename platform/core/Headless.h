#pragma once

namespace platform {

/// Waits for background threads between the frames of a run without a window: up to 16 ms or, if no timer is pending,
/// until they have finished.
void WaitForBackgroundThreads();

} // namespace platform
