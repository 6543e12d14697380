#include "app/GameState.h"
#include "game/GameTest.h"
#include "match/practice/PracticeCommands.h"
#include "match/practice/PracticeStarter.h"
#include "simulation/ISimulationManager.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"

namespace client {

class MatchSceneTest : public GameTest {
protected:
    void StartAndPlay() {
        Start();
        driver.Tap("PlayButton");
        ComeToRest();
    }
};

TEST_F(MatchSceneTest, AMatchThatWasLeftGoesOnUntilItsEndWasSeen) {
    StartAndPlay();
    const std::string first = PracticeStarter::FindCurrent()->UniqueId;
    engine->Quit(); // before the first turn
    StartAndPlay();
    EXPECT_EQ(PracticeStarter::FindCurrent()->UniqueId, first);
    EXPECT_EQ(game::GetCounterValue(*GameState::Player, "MatchesStarted"), 1);

    const auto state = GameState::Player->record.practice_matches().at(first).save_state();
    WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(state, first, false, "Over")));
    engine->Quit(); // before the result was shown
    StartAndPlay();
    EXPECT_TRUE(driver.IsShown("GameOverPanel"));
    engine->Quit();
    StartAndPlay();
    EXPECT_FALSE(driver.IsShown("GameOverPanel"));
    EXPECT_NE(PracticeStarter::FindCurrent()->UniqueId, first);
}

} // namespace client
