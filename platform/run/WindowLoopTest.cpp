#include "platform/run/WindowLoop.h"

#include "platform/draw/Image.h"
#include "platform/input/Input.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

#include <csignal>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <SDL.h>

static std::atomic<int> secondsSlept = 0; // simulated sleep of the computer

/// Replaces the system's function in all tests, to simulate a computer that sleeps.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    static const auto real = reinterpret_cast<int (*)(clockid_t, timespec*)>(dlsym(RTLD_NEXT, "clock_gettime"));
    const int result = real(clock, time);
    if (clock == CLOCK_BOOTTIME) time->tv_sec += secondsSlept;
    return result;
}

namespace platform {

TEST(WindowLoopTest, ScreenTakesTheAspectRatioOfTheWindow) {
    Engine engine;
    WindowLoop loop("test");
    SDL_Window* window = nullptr;
    for (Uint32 id = 1; !window && id < 100; ++id) window = SDL_GetWindowFromID(id);
    ASSERT_TRUE(window);
    const auto aspectRatioIn = [&](int width, int height) {
        SDL_SetWindowSize(window, width, height);
        loop.Step();
        return engine.ScreenSize().x / engine.ScreenSize().y;
    };
    EXPECT_NEAR(aspectRatioIn(400, 1000), .4, .01);
    EXPECT_NEAR(aspectRatioIn(1600, 900), .75, .01) << "the aspect ratio is limited to that of a tablet";
    SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 800, .y = 450}};
    SDL_PushEvent(&press);
    loop.Step();
    EXPECT_NEAR(Input::Get().LastEvent(WindowLoop::mouse)->position.x, engine.ScreenSize().x / 2, 2);
}

TEST(WindowLoopTest, RedrawsWhenOnlyAColourChanges) {
    Engine engine;
    WindowLoop loop("test");
    Node& canvas = Node::Create("canvas");
    canvas.Add<Canvas>();
    Node& sheet = Node::Create("sheet", &canvas);
    sheet.Stretch();
    auto& image = sheet.Add<Image>();
    SDL_Window* window = nullptr;
    for (Uint32 id = 1; !window && id < 100; ++id) window = SDL_GetWindowFromID(id);
    for (const Colour& colour : {white, Colour{0, 0, 1, 1}}) {
        image.SetColour(colour);
        loop.Step();
        Uint32 pixel = 0;
        const SDL_Rect area{50, 50, 1, 1};
        SDL_RenderReadPixels(SDL_GetRenderer(window), &area, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
        EXPECT_EQ(pixel, ToPixel(colour));
    }
}

TEST(WindowLoopTest, WindowReopensAtItsLastBounds) {
    const auto findWindow = [] {
        SDL_Window* window = nullptr;
        for (Uint32 id = 1; !window && id < 100; ++id) window = SDL_GetWindowFromID(id);
        return window;
    };
    Engine engine;
    auto first = std::make_unique<WindowLoop>("test");
    SDL_SetWindowSize(findWindow(), 300, 500);
    SDL_SetWindowPosition(findWindow(), 120, 90);
    first.reset();
    int x, y, width, height;
    {
        const WindowLoop deviceShaped("test", true);
        SDL_GetWindowSize(findWindow(), &width, &height);
        EXPECT_NEAR(float(width) / float(height), engine.ScreenSize().x / engine.ScreenSize().y, .01);
        EXPECT_NE(width, 300);
    }
    const WindowLoop reopened("test");
    SDL_GetWindowPosition(findWindow(), &x, &y);
    SDL_GetWindowSize(findWindow(), &width, &height);
    EXPECT_EQ(fmt::format("{},{} {}x{}", x, y, width, height), "120,90 300x500");
}

TEST(WindowLoopTest, KeysOfOtherScriptsTypeTheLatinLetterAtTheirPosition) {
    struct Letters : Component, TypingHandler {
        void OnSelected(bool) override {}
        void OnKey(Key key) override { keys.push_back(key); }
        void OnTyped(const std::string& text) override { typed += text; }
        bool TakesLatinLetters() const override { return takesLatinLetters; }
        bool takesLatinLetters = true;
        std::string typed;
        std::vector<Key> keys;
    };
    Engine engine;
    WindowLoop loop("test");
    auto& letters = Node::Create("letters").Add<Letters>();
    Input::Get().Select(letters.node.Get());
    const auto press = [&](SDL_Scancode scancode, SDL_Keycode keycode, const char* text, Uint16 modifiers = KMOD_NONE) {
        SDL_Event down{.key = {.type = SDL_KEYDOWN}}, typed{.text = {.type = SDL_TEXTINPUT}};
        down.key.keysym = {.scancode = scancode, .sym = keycode, .mod = modifiers};
        std::strcpy(typed.text.text, text);
        SDL_PushEvent(&down);
        SDL_PushEvent(&typed);
        loop.Step();
    };
    press(SDL_SCANCODE_F, 0x430, "а");  // a Russian keyboard
    press(SDL_SCANCODE_A, SDLK_q, "q"); // a French keyboard
    letters.takesLatinLetters = false;
    press(SDL_SCANCODE_F, 0x430, "а");
    press(SDL_SCANCODE_A, 0x444, "ф", KMOD_LCTRL); // Ctrl+A selects all
    press(SDL_SCANCODE_RETURN, SDLK_RETURN, "");
    SDL_Event held{.key = {.type = SDL_KEYDOWN, .repeat = 1, .keysym = {.sym = SDLK_RETURN}}};
    SDL_PushEvent(&held); // repeats of a held key are ignored, as they could confirm the next dialog
    press(SDL_SCANCODE_RETURN, SDLK_RETURN, "", KMOD_LSHIFT);
    EXPECT_EQ(letters.keys, (std::vector{Key::SelectAll, Key::Enter, Key::NewLine}));
    SDL_SetClipboardText("tea");
    press(SDL_SCANCODE_V, SDLK_v, "v", KMOD_LCTRL);
    EXPECT_EQ(letters.typed, "fqаtea");
}

TEST(WindowLoopTest, HandlesMouseAndTouchAndPausesWhileMinimised) {
    Engine engine;
    WindowLoop loop("test");
    const auto send = [&](SDL_Event event) {
        SDL_PushEvent(&event);
        loop.Step();
    };
    send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 5, .y = 5}});
    EXPECT_TRUE(Input::Get().IsAnyPointerDown());
    send({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 5, .y = 5}});
    EXPECT_FALSE(Input::Get().IsAnyPointerDown());
    send({.tfinger = {.type = SDL_FINGERDOWN, .x = .5f, .y = .5f}});
    EXPECT_TRUE(Input::Get().IsAnyPointerDown());
    EXPECT_NEAR(Input::Get().LastEvent(1)->position.x, engine.ScreenSize().x / 2, 2);
    send({.tfinger = {.type = SDL_FINGERUP, .x = .5f, .y = .5f}});
    EXPECT_FALSE(Input::Get().IsAnyPointerDown());
    const auto start = std::chrono::steady_clock::now();
    const Seconds before = MainLoop::Get().RealTime();
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    EXPECT_TRUE(engine.IsPaused());
    int sendingFrames = 2;
    loop.whilePaused = [&](Seconds passed) {
        if (sendingFrames == 0) return false;
        --sendingFrames;
        MainLoop::Get().AdvanceSuspended(passed);
        return true;
    };
    for (int frame = 0; frame < 4; ++frame) loop.Step();
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
    EXPECT_FALSE(engine.IsPaused());
    const Seconds elapsed = MainLoop::Get().RealTime() - before;
    EXPECT_GT(elapsed.count(), 4.9 / engine.frameRate) << "time while the window is minimised counts";
    EXPECT_LT(elapsed, Seconds(std::chrono::steady_clock::now() - start)) << "no time counts twice";
    secondsSlept += 3600;
    loop.Step();
    EXPECT_GT(MainLoop::Get().RealTime() - before, Seconds(3600)) << "time while the computer sleeps counts";
}

TEST(WindowLoopTest, ClosingTheTerminalQuitsTheGame) {
    // Under nohup, this signal is ignored, so the test restores the default handler first.
    const auto previousHandler = std::signal(SIGHUP, SIG_DFL);
    Engine engine;
    WindowLoop loop("test");
    std::raise(SIGHUP);
    loop.Step();
    EXPECT_TRUE(engine.IsQuitting());
    std::signal(SIGHUP, previousHandler);
}

} // namespace platform
