#pragma once

#include "platform/core/Task.h"

namespace platform {
class Engine;
}

namespace client {

/// Makes the engine play the game from its next frame on. Everything that the game keeps ends with the engine.
void StartGame(platform::Engine& engine);

/// What the player sees first, once the start-up is over: a reward that is still due comes before the scene.
platform::Task<void> OpenFirstScene();

} // namespace client
