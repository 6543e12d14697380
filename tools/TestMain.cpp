#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "backend/Api.h"
#include "platform/core/Dates.h"
#include "platform/core/MainLoop.h"
#include "platform/core/TestDate.h"
#include "platform/draw/TextLayout.h"
#include "platform/scene/KeptLayouts.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace {

/// Each test begins at the same noon, for the players' service as well, in English, and leaves no services behind.
struct FreshWorld : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        platform::MainLoop::Get().ResetClock();
        platform::SetTestDate(platform::TestNoon);
        backend::World::SetTestDate(backend::Id(platform::ToUnixTime(platform::TestNoon)));
        client::PlayerPreferencesManager::SetEngineLocale("en-US");
    }
    void OnTestEnd(const testing::TestInfo&) override {
        client::GameState::Player = nullptr;
        client::GameState::GeoIp.reset();
        client::ServiceLocator::Clear();
    }
};

/// A test that never ends takes the program down, and tools/run-tests says which one it was.
struct Alarm : testing::EmptyTestEventListener {
    explicit Alarm(unsigned seconds) : seconds(seconds) {}
    void OnTestStart(const testing::TestInfo&) override { alarm(seconds); }
    void OnTestEnd(const testing::TestInfo&) override { alarm(0); }
    unsigned seconds;
};

} // namespace

int main(int argc, char** argv) {
    // Before there are threads that read them.
    setenv("TZ", "Pacific/Auckland", 0); // where it is tomorrow already: a day of UTC taken for the player's shows
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    platform::KeepLayouts();
    // Another thread finds the fonts. A test that splits in two before it has would wait for it without end.
    platform::TextLayout::Height("Quibblets", {}, 0);
    testing::InitGoogleTest(&argc, argv);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new FreshWorld);
    if (const char* limit = std::getenv("SECONDS_PER_TEST")) listeners.Append(new Alarm(unsigned(std::atoi(limit))));
    return RUN_ALL_TESTS();
}
