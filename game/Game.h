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

/// Starts the game in the engine's next frame. Destroying the engine also destroys the whole state of the game.
void StartGame(platform::Engine& engine);

/// Call this instead of running frames while the game is in the background, until it returns false.
bool ContinueUpload(platform::Seconds passed);
/// Waits up to three seconds for the upload of the last save. Call it after the last frame.
void FinishUpload();

/// Opens the home scene after startup. If a partner's reward is still due, gives it first.
platform::Task<void> OpenFirstScene();

/// An engine part that defines how the game starts. Tools replace it, for instance to open a sample.
struct StartupOptions {
    /// Changes the player's record after loading; if this function is set, nothing is saved.
    std::function<void(game::LivePlayer&)> preparePlayer;
    std::function<platform::Task<void>()> openFirstScene = &OpenFirstScene;
};

/// Makes the game open this sample instead of the first scene. Restarts the game if it is already running.
void OpenSample(platform::Engine& engine, const Sample& sample);
/// Whether the sample that was passed to OpenSample is open.
bool IsSampleOpen();

} // namespace client
