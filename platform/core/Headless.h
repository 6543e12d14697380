#pragma once

namespace platform {

/// Call this between the frames of a run without a window, so that background threads can keep up.
void WaitForBackgroundThreads();

} // namespace platform
