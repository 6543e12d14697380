#pragma once

#include "platform/core/Task.h"

#include <functional>

namespace game {
class LivePlayer;
}
namespace platform {
class Engine;
}

namespace client {

struct Sample;

/// Starts the game with the engine's next frame. All state of the game is destroyed with the engine.
void StartGame(platform::Engine& engine);

/// Called instead of frames while the game is in the background: continues the upload of the last save. Returns false
/// if nothing is being uploaded.
bool ContinueUpload(platform::Seconds passed);
/// Called after the last frame: waits up to three seconds for the upload of the last save.
void FinishUpload();

/// Opens the first scene after the start-up. A partner's reward that is still due comes first.
platform::Task<void> OpenFirstScene();

/// Part of the engine that defines how the game begins. Tools replace it.
struct StartupOptions {
    std::function<void(game::LivePlayer&)> preparePlayer; ///< changes the new player; if set, nothing is saved
    std::function<platform::Task<void>()> openFirstScene = &OpenFirstScene;
};

/// Restarts the game, with this sample in place of the first scene.
void OpenSample(platform::Engine& engine, const Sample& sample);
/// Whether the sample is on the screen.
bool IsSampleOpen();

} // namespace client
