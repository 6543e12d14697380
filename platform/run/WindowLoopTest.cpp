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
    const auto shapeIn = [&](int width, int height) {
        SDL_SetWindowSize(window, width, height);
        loop.Step();
        return engine.ScreenSize().x / engine.ScreenSize().y;
    };
    const float first = engine.ScreenSize().x / engine.ScreenSize().y;
    EXPECT_NEAR(shapeIn(400, 1000), .4, .01);
    EXPECT_NEAR(shapeIn(1600, 900), first, .01) << "dialogs would not fit";
}

} // namespace platform
