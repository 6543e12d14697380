#pragma once

#include "platform/core/MainLoop.h"

#include <functional>
#include <memory>

struct SDL_KeyboardEvent;

namespace platform {

/// Runs the game in a window: dispatches input and window events, and draws every frame.
class WindowLoop {
public:
    /// The pointer id of the mouse; those of fingers start at 1.
    static constexpr int mouse = -1;

    /// The window opens with its last position and size. With `keepsShape`, it opens with the aspect ratio of the
    /// game's screen instead.
    explicit WindowLoop(const char* title, bool keepsShape = false);
    ~WindowLoop();

    /// Runs a frame, then sleeps until the next one is due.
    void Step();
    std::function<void()> toolsKeyPressed; // called when F12 is pressed
    std::function<void(std::string path)> fileDropped;
    std::function<bool()> takeActivation; // called in every frame; true brings the window to the front
    /// Called in every frame while the game is paused. The function may advance the main loop's clock by `passed`. It
    /// returns whether it has done so.
    std::function<bool(Seconds passed)> whilePaused;

    /// Runs the game until the window is closed or the game quits.
    void Run();

private:
    struct State;
    void HandleEvents();
    void HandleKey(const SDL_KeyboardEvent& event);
    std::unique_ptr<State> state;
};

} // namespace platform
