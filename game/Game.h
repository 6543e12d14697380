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

/// Continues to upload the last save while the game is in the background. Call this instead of running frames, until it
/// returns false.
bool ContinueUpload(platform::Seconds passed);
/// Waits up to three seconds for the upload of the last save. Call it after the last frame.
void FinishUpload();

/// Opens the home scene after startup. Before that, grants the reward for opening a partner company's page, if it is
/// still due.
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
