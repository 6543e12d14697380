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

/// Makes the engine play the game from its next frame on. Everything that the game keeps ends with the engine.
void StartGame(platform::Engine& engine);

/// In place of frames, while nobody sees the game: its last save travels on to the service, if one is on its way.
bool GoOnSending(platform::Seconds passed);
/// After the last frame: the last save reaches the service, if a moment is enough.
void FinishSending();

/// What the player sees first, once the start-up is over: a reward that is still due comes before the scene.
platform::Task<void> OpenFirstScene();

/// A part of the engine that says how the game begins; tools put something else there.
struct Beginning {
    std::function<void(game::LivePlayer&)> preparePlayer; ///< nothing is saved after that
    std::function<platform::Task<void>()> firstScene = &OpenFirstScene;
};

/// Starts the game anew, with this screen in place of the first scene.
void OpenSample(platform::Engine& engine, const Sample& sample);
/// Whether it is on screen.
bool IsSampleOpen();

} // namespace client
