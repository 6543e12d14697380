#pragma once

#include <functional>

namespace client {

/// Starts the game anew at the end of the frame, after a change that every screen and service relies on.
void RestartGame();
/// The boot component ends things in order first. Without one the scene just starts again.
void SetRestart(std::function<void()> restart);

} // namespace client
