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

/// Starts each test in English and at the same noon, for the client and the service. Clears global objects afterwards.
struct FreshWorld : testing::EmptyTestEventListener {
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

/// Kills the process if a test exceeds its time limit. tools/run-tests then names the test.
struct Alarm : testing::EmptyTestEventListener {
    explicit Alarm(unsigned seconds) : seconds(seconds) {}
    void OnTestStart(const testing::TestInfo&) override { alarm(seconds); }
    void OnTestEnd(const testing::TestInfo&) override { alarm(0); }
    unsigned seconds;
};

} // namespace

int main(int argc, char** argv) {
    // Must be set before other threads read the environment.
    setenv("TZ", "Pacific/Auckland", 0); // already the next day there: reveals UTC dates that are used as local ones
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    platform::CacheLayouts();
    // Waits for the thread that loads the fonts. A test that forks earlier would wait for it forever.
    platform::TextLayout::Height("Quibblets", {}, 0);
    testing::InitGoogleTest(&argc, argv);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new FreshWorld);
    if (const char* limit = std::getenv("SECONDS_PER_TEST")) listeners.Append(new Alarm(unsigned(std::atoi(limit))));
    return RUN_ALL_TESTS();
}
