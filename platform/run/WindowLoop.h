#pragma once

#include "platform/core/MainLoop.h"

#include <functional>
#include <memory>

struct SDL_KeyboardEvent;

namespace platform {

/// The game in a window: what mouse, fingers, keys and the desktop do, and a picture for every frame.
class WindowLoop {
public:
    /// The pointer that is a mouse; fingers count from 1.
    static constexpr int mouse = -1;

    /// Where it keeps the shape of the reported screen, the place of the last window does not count.
    explicit WindowLoop(const char* title, bool keepsShape = false);
    ~WindowLoop();

    /// One frame, at the engine's frame rate.
    void Step();
    std::function<void()> toolsKeyPressed; // F12
    std::function<void(std::string path)> fileDropped;
    std::function<bool()> wasCalled; // asked in every frame: then the window comes forward
    /// In place of frames while the window is put away. Whether it has counted the time that has passed.
    std::function<bool(Seconds passed)> whileAway;

    /// Runs the game until the window is closed or the game quits.
    void Run();

private:
    struct State;
    void HandleEvents();
    void HandleKey(const SDL_KeyboardEvent& event);
    std::unique_ptr<State> state;
};

} // namespace platform
