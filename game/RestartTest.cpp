// Tests that a restart of the game destroys the services of the previous session, and that the game can restart at any
// moment.
#include "game/MonkeyTester.h"

#include "app/Restart.h"
#include "app/util/Trial.h"
#include "platform/core/Log.h"
#include "ui/PlayerIcons.h"

namespace client {

class RestartTest : protected TestService, public GameTest {};

TEST_F(RestartTest, ARestartDestroysTheSession) {
    using Services = ServiceLocator;
    Start();
    const std::pair<const char*, std::weak_ptr<const void>> sessionObjects[] = {
        {"player", GameState::Player},
        {"simulation", Services::SimulationManager},
        {"requests", Services::Requests},
        {"accounts", Services::UserAccountManager},
        {"storage", Services::StorageManager},
        {"social", Services::Social},
        {"pictures", PictureService::Current},
        {"matches", Services::Matches},
        {"teams", Services::Teams},
        {"leagues", Services::Leagues},
        {"events", Services::Events},
        {"achievements", Services::Achievements},
        {"season", Services::RewardPass},
        {"offers", Services::LTO},
        {"screens", Services::UI},
    };
    for (const auto& [name, service] : sessionObjects) EXPECT_FALSE(service.expired()) << name;
    RestartGame();
    for (int frame = 0; frame < 2; ++frame) engine->Step(); // the objects are destroyed in the second frame
    for (const auto& [name, service] : sessionObjects) EXPECT_TRUE(service.expired()) << name;
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
}

namespace {

/// A simulated player who restarts the game at random moments, even during startup. The service answers slowly.
class RestlessPlayer : public MonkeyTester {
public:
    explicit RestlessPlayer(int seed) : MonkeyTester(seed) {
        UnlockByTurns(400);
        GameState::Player->record.set_turns_completed(400);
        GiveCoins(5000);
    }
    void RestartRandomly() {
        host.SlowDown(0, std::chrono::milliseconds(1 + dice.Next(40)));
        const int restartKind = dice.Next(6);
        if (restartKind == 0) {
            engine->Pause();
            engine->Resume(std::chrono::minutes(dice.Next(3000)));
        } else if (restartKind == 1) {
            engine->Quit();
            StepRandomFrames(3);
            Open();
        } else {
            RestartGame();
        }
        StepRandomFrames(dice.Next(3) ? 60 : 400);
        if (dice.Next(3)) return;
        host.Recover();
        TryRunUntilIdle();
        if (GameState::LoadComplete) Visit(4);
    }

private:
    void StepRandomFrames(int maxFrames) {
        for (int i = dice.Next(maxFrames); i > 0; --i) engine->Step(platform::Seconds(dice.Next(30) ? 1. / 60 : .3));
    }
};

const Trial restarts("restarts_at_any_moment", 15, 1000, [](int seed, int times) {
    const platform::LogRecorder log;
    RestlessPlayer player(seed);
    for (int i = 0; i < times; ++i) player.RestartRandomly();
    for (const char* fault :
         {"Uncaught", "feature failed", "a Ref was used", "before the simulation manager has been inited"})
        EXPECT_EQ(log.Count(fault), 0) << fault;
    return fmt::format("{} restarts", times);
});

} // namespace

} // namespace client
