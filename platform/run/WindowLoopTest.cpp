#include "platform/run/WindowLoop.h"

#include "platform/scene/Engine.h"

#include <gtest/gtest.h>
#include <SDL.h>

namespace platform {

TEST(WindowLoopTest, TheGameTakesTheShapeOfItsWindow) {
    setenv("SDL_VIDEODRIVER", "dummy", 0); // without a display
    Engine engine;
    WindowLoop loop("test");
    SDL_Window* window = nullptr;
    for (Uint32 id = 1; !window && id < 100; ++id) window = SDL_GetWindowFromID(id);
    ASSERT_TRUE(window);
    SDL_SetWindowSize(window, 600, 800);
    loop.Step();
    EXPECT_NEAR(engine.ScreenSize().x / engine.ScreenSize().y, .75, .01);
}

} // namespace platform
