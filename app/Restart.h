#pragma once

#include <functional>

namespace client {

/// Restarts the game at the end of the frame, after a change that affects every screen and service.
void RestartGame();
/// Registers the boot component's restart, which shuts the services down first. Without it only the engine restarts.
void SetRestart(std::function<void()> restart);

} // namespace client
