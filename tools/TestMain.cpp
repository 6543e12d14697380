#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "backend/Api.h"
#include "platform/core/Dates.h"
#include "platform/core/MainLoop.h"
#include "platform/core/TestDate.h"
#include "platform/draw/TextLayout.h"
#include "platform/scene/LayoutCache.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace {

/// Before each test, sets the language to English, and the clocks of the game and the service to TestNoon. After each
/// test, resets global objects.
struct GlobalStateReset : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        platform::MainLoop::Get().ResetClock();
        platform::SetTestDate(platform::TestNoon);
        backend::ServiceContext::SetTestDate(backend::Id(platform::ToUnixTime(platform::TestNoon)));
        client::PlayerPreferencesManager::SetEngineLocale("en-US");
    }
    void OnTestEnd(const testing::TestInfo&) override {
        client::GameState::Player = nullptr;
        client::GameState::GeoIp.reset();
        client::ServiceLocator::Clear();
    }
};

/// Kills the process if a test exceeds its time limit.
struct TestTimeout : testing::EmptyTestEventListener {
    explicit TestTimeout(unsigned seconds) : seconds(seconds) {}
    void OnTestStart(const testing::TestInfo&) override { alarm(seconds); }
    void OnTestEnd(const testing::TestInfo&) override { alarm(0); }
    unsigned seconds;
};

} // namespace

int main(int argc, char** argv) {
    // At noon in UTC, it is already the next day in this time zone, so tests fail if code uses a UTC date as a local
    // one.
    setenv("TZ", "Pacific/Auckland", 0);
    // Tests expect English texts and numbers, also on a desktop in another language.
    setenv("LANG", "C.UTF-8", 1);
    unsetenv("LANGUAGE");
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    platform::CacheLayouts();
    // Loads the fonts before any test runs. If a test forked while they are still loading, the child process would wait
    // forever.
    platform::TextLayout::Height("Quibblets", {}, 0);
    testing::InitGoogleTest(&argc, argv);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new GlobalStateReset);
    if (const char* limit = std::getenv("SECONDS_PER_TEST"))
        listeners.Append(new TestTimeout(unsigned(std::atoi(limit))));
    return RUN_ALL_TESTS();
}
