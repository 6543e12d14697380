// Tests that a returning player reaches the home screen even if a startup step fails.
#include "game/GameTest.h"

#include "app/net/ServiceClient.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/boot/StartupSteps.h"
#include "game/MainGame.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Devices.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"

#include <boost/algorithm/string/replace.hpp>

namespace client {

namespace {
struct QueueAccess : ParallelDependencyExecutor {
    static auto& Queue(ParallelDependencyExecutor& executor) { return executor.*&QueueAccess::queue; }
};
} // namespace

class FailingStepsTest : protected TestService, public GameTest {
protected:
    /// Starts the game, and makes the startup step with this index time out. Returns the step's name; an empty string
    /// if there is no such step.
    std::string StartWithout(std::size_t stepIndex) {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        engine->Step();
        const auto& steps = QueueAccess::Queue(*MainGame::Instance->LoadingScreen->Executor);
        if (stepIndex >= steps.size()) return "";
        auto& step = dynamic_cast<StartupStep&>(*steps[stepIndex]);
        step.options.timeOutSeconds = -1;
        const std::string name = step.Name();
        const bool isRequired = step.options.isRequired;
        RunUntilIdle();
        EXPECT_TRUE(isRequired || !ApiHost().empty()) << name << ": the game is online without this step";
        return name;
    }
};

TEST_F(FailingStepsTest, NoFailedStepPreventsTheStart) {
    Start();
    GiveCoins(7);
    EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    const int coins = CoinsHeld();
    std::size_t number = 0;
    int offlineStarts = 0;
    for (std::string name; !(name = StartWithout(number)).empty(); ++number) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(driver.IsShown("LobbyScene"));
        EXPECT_FALSE(driver.IsShown("PanicPopup"));
        EXPECT_GE(CoinsHeld(), coins);
        offlineStarts += ApiHost().empty();
    }
    EXPECT_GE(number, 20u);
    EXPECT_GT(offlineStarts, 0) << "if a required step fails, the game restarts without the service";
    Start();
    EXPECT_FALSE(ApiHost().empty());
}

TEST(StartManagersTest, AFailingManagerDoesNotStopTheOthers) {
    static int started;
    started = 0;
    const auto starts = []() -> platform::Task<void> {
        ++started;
        co_return;
    };
    const auto fails = []() -> platform::Task<void> { throw std::runtime_error("no room"); };
    WrapErrors(StartManagers({starts, fails, starts}));
    EXPECT_EQ(started, 2);
}

TEST_F(FailingStepsTest, InvalidAdSettingsDoNotCauseOfflinePlay) {
    Start();
    EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    const auto& device = platform::Devices::Get();
    std::string units = device.store.ReadInstalledFile("Environment/ad_configuration.json").value();
    boost::replace_all(units, "android_video", "better_video");
    host.ChangeDiscovery({{"adsConfiguration", "["}, {"adsPlatformConfiguration", units}});
    Start();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_FALSE(ApiHost().empty());
    const auto requestedAds = device.bridge.CallsOf("AdNetwork.Load");
    EXPECT_TRUE(std::ranges::any_of(requestedAds, [](const auto& ad) { return ad.at("unit") == "better_video"; }))
        << "the ad units come from the service";
}

} // namespace client
