#include "platform/run/WindowLoop.h"

#include "platform/scene/Engine.h"

#include <csignal>
#include <gtest/gtest.h>
#include <SDL.h>

namespace platform {

TEST(WindowLoopTest, TheGameTakesTheShapeOfItsWindow) {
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
    EXPECT_NEAR(shapeIn(400, 1000), .4, .01);
    EXPECT_NEAR(shapeIn(1600, 900), .75, .01) << "nothing is made for more than a tablet";
}

TEST(WindowLoopTest, TheNextWindowStandsWhereTheLastWasLeft) {
    const auto only = [] {
        SDL_Window* window = nullptr;
        for (Uint32 id = 1; !window && id < 100; ++id) window = SDL_GetWindowFromID(id);
        return window;
    };
    Engine engine;
    auto first = std::make_unique<WindowLoop>("test");
    SDL_SetWindowSize(only(), 300, 500);
    SDL_SetWindowPosition(only(), 120, 90);
    first.reset();
    int x, y, width, height;
    {
        const WindowLoop wanted("test", true);
        SDL_GetWindowSize(only(), &width, &height);
        EXPECT_NEAR(float(width) / float(height), engine.ScreenSize().x / engine.ScreenSize().y, .01);
        EXPECT_NE(width, 300);
    }
    const WindowLoop next("test");
    SDL_GetWindowPosition(only(), &x, &y);
    SDL_GetWindowSize(only(), &width, &height);
    EXPECT_EQ(fmt::format("{},{} {}x{}", x, y, width, height), "120,90 300x500");
}

TEST(WindowLoopTest, ATerminalThatIsClosedEndsTheGameInOrder) {
    const auto before = std::signal(SIGHUP, SIG_DFL); // the tests themselves may run without a terminal
    Engine engine;
    WindowLoop loop("test");
    std::raise(SIGHUP);
    loop.Step();
    EXPECT_TRUE(engine.IsQuitting());
    std::signal(SIGHUP, before);
}

} // namespace platform
