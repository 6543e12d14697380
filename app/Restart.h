#pragma once

#include <functional>

namespace client {

/// Restarts the game at the end of the frame, after a change that affects every screen and service.
void RestartGame();
/// Sets the function that RestartGame calls. MainGame sets one that shuts the services down before the restart. While
/// no function is set, only the engine restarts.
void SetRestart(std::function<void()> restart);

} // namespace client
