#include "modes/wordly/WordlyLeaderboard.h"
#include "game/GameTest.h"
#include "modes/wordly/WordlyCommands.h"
#include "platform/core/TestTimeZone.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Runs the game with a service that schedules the daily leaderboard event.
class WordlyLeaderboardTest : protected TestService, public GameTest {
protected:
    // In this time zone, the new daily words come three hours after the start of the new leaderboard.
    const platform::TestTimeZone timeZone{"America/Sao_Paulo"};
    WordlyLeaderboardTest() : TestService(SettingsWithCommunity()) {
        Start();
        auto& record = GameState::Player->record;
        (*record.mutable_experiment_overrides())["wordly_variant"] = 1;
        record.mutable_flags()->insert({"has_seen_wordly_tutorial", 1});
    }
    int PointsAtService() {
        const auto board = ServiceLocator::Social->Events->GetLeaderboardForEvent(*FindWordlyLeaderboard());
        RunUntilIdle();
        return board.Result() && board.Result()->Me ? board.Result()->Me->Score : -1;
    }
};

TEST_F(WordlyLeaderboardTest, PointsThatFailedToSendAreSentAgainOnce) {
    auto& manager = *ServiceLocator::WordlyManager;
    ASSERT_TRUE(manager.IsLeaderboardVariant());
    const auto task = manager.GetActiveWord(manager.EasyBoardEtid());
    RunUntilIdle();
    const auto word = task.Result();
    host.Fail("Social/Event/IncrementScore", 100);
    WrapErrors(Enqueue(game::CreateWordlySubmitWordCommand(word.gameBoardEtid, word.word, word.dateOffset)));
    WrapErrors(manager.FinishBoard(word, false));
    RunUntilIdle();
    EXPECT_EQ(PointsAtService(), 0);

    host.Fail("Social/Event/IncrementScore", 0);
    // Opening the leaderboard sends the points that the service has not received yet.
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWordly, "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("WordlyLeaderboardView"));
    EXPECT_EQ(PointsAtService(), 100);
    driver.Tap("play");
    RunUntilIdle();
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("WordlyLeaderboardView")) << "back returns to the leaderboard";
    EXPECT_EQ(PointsAtService(), 100);
}

TEST_F(WordlyLeaderboardTest, TheOpenPageSwitchesToTheNextLeaderboard) {
    ServiceLocator::Social->Events->AddPoints(*FindWordlyLeaderboard(), 900);
    auto advanceTime = [&, totalTime = platform::Seconds()](platform::Seconds time) mutable {
        totalTime += time;
        host.SetClockOffset(backend::Id(totalTime.count()));
        platform::MainLoop::Get().AdvanceSuspended(time);
        RunUntilIdle();
    };
    advanceTime(std::chrono::minutes(20 * 60 - 5));
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureWordly, "test");
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("WordlyLeaderboardView/Mine")) << "hidden while the list shows the player's row";
    advanceTime(std::chrono::minutes(10));
    EXPECT_TRUE(driver.IsShown("WordlyLeaderboardView"));
    EXPECT_EQ(Read("WordlyLeaderboardView/Mine/Rank"), "–") << "the player has no rank yet";
}

} // namespace client
