#pragma once

namespace platform {

/// Waits until background threads have finished their work, but only about 16 ms if timers are running. Call this
/// between the frames of a run without a window.
void WaitForBackgroundThreads();

} // namespace platform
