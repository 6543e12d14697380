#pragma once

namespace platform {

/// Without a window frames follow each other at once. Between two of them: the game's time runs no faster than that of
/// other threads that work for it, and stands still where all wait for them.
void WaitForThreads();

} // namespace platform
