// Starts the game many times on a busy machine, without a window. The player has a lot of progress.
#include "game/GameTest.h"

#include "app/net/ServiceClient.h"
#include "app/util/Trial.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/MainGame.h"
#include "platform/core/Headless.h"
#include "platform/scene/Assets.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"

#include <sys/wait.h>
#include <unistd.h>

namespace client {
namespace {

class BusyStarts : protected TestService, public GameTest {
public:
    BusyStarts() {
        Start();
        UnlockByTurns(400);
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        // Add friends with long profiles, because the game parses long answers on another thread.
        host.Do([](backend::Service& service) {
            backend::Database& data = service.GetContext().data;
            data.Run("INSERT INTO follow SELECT ?1, id FROM player WHERE id <> ?1 LIMIT 60", GameState::GameAccountId);
            data.Run("UPDATE player SET meta = ? WHERE id <> ?",
                     fmt::format(R"({{"Long": "{}"}})", std::string(60'000, 'x')), GameState::GameAccountId);
        });
    }

    /// Starts the game this many times. Returns how many starts did not reach the home screen.
    int StartRepeatedly(int starts) {
        int failures = 0, offlineStarts = 0;
        for (int i = 0; i < starts; ++i) {
            failures += !ReachesHome();
            offlineStarts += ApiHost().empty();
        }
        if (offlineStarts > 0)
            fmt::print(stderr, "{} of {} starts gave up waiting for the service\n", offlineStarts, starts);
        return failures;
    }

private:
    void TestBody() override {}

    bool ReachesHome() {
        engine.reset();
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        const auto isHome = [&] {
            return GameState::LoadComplete && driver.IsShown("LobbyScene") &&
                   !MainGame::Instance->LoadingScreen->node->IsActive();
        };
        const auto& loop = platform::MainLoop::Get();
        for (const auto end = loop.RealTime() + platform::Seconds(60); !isHome() && loop.RealTime() < end;) {
            engine->Step();
            platform::WaitForBackgroundThreads();
        }
        return isHome();
    }
};

/// Runs sixteen games in parallel, each in a separate process, to keep all cores busy. Returns the number of failed
/// starts.
int CountFailures(int starts) {
    constexpr int games = 16;
    std::vector<pid_t> running;
    for (int game = 0; game < games; ++game) {
        const int share = starts / games + (game < starts % games);
        if (share == 0) break;
        running.push_back(fork());
        if (running.back() != 0) continue;
        const int failures = BusyStarts().StartRepeatedly(share);
        _exit(std::min(failures + testing::Test::HasFailure(), 100));
    }
    int failures = 0;
    for (const pid_t game : running) {
        int status = 0;
        waitpid(game, &status, 0);
        failures += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    }
    return failures;
}

const Trial busyStarts("starts_on_a_busy_machine", 4, 500, [](int, int starts) {
    EXPECT_EQ(CountFailures(starts), 0);
    return fmt::format("{} starts, all reached the home screen", starts);
});

} // namespace
} // namespace client
