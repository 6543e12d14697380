#include "game/GameTest.h"
#include "lobby/HomeEntries.h"
#include "simulation/ISimulationManager.h"
#include "state/Flags.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

class LobbySceneTest : public RunningGameTest {};

TEST_F(LobbySceneTest, LeadsToTheMatchAndBack) {
    EXPECT_FALSE(driver.IsShown("MatchCard"));
    const std::string begin = Read("PlayLabel");
    for (const char* way : {"a new match", "the same once more"}) {
        SCOPED_TRACE(way);
        driver.Tap("PlayButton");
        ComeToRest();
        EXPECT_TRUE(driver.IsShown("MatchScene"));
        EXPECT_FALSE(driver.IsShown("LobbyScene"));
        driver.Back();
        ComeToRest();
        EXPECT_FALSE(driver.IsShown("MatchScene"));
        EXPECT_TRUE(driver.IsShown("MatchCard"));
        EXPECT_NE(Read("PlayLabel"), begin);
        EXPECT_EQ(game::GetCounterValue(*GameState::Player, "MatchesStarted"), 1);
    }
}

TEST_F(LobbySceneTest, AnImpatientPlayerComesHomeOnce) {
    driver.Tap("PlayButton");
    ComeToRest();
    int scenes = 0;
    ServiceLocator::UI->OnCrossFadeHalfComplete = [&] { ++scenes; };
    driver.Back();
    driver.Back();
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_EQ(scenes, 1);
}

TEST_F(LobbySceneTest, OpensTheShop) {
    driver.Tap("ShopButton");
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("ShopDialog"));
}

TEST_F(LobbySceneTest, ShowsWhatFeaturesWantAsSoonAsTheyDo) {
    HomeEntries::Get().Show<CarouselScrollerItem>(HomeCard::PiggyBank, "Test/Piggy",
                                                  [] { return game::CheckFlag(*GameState::Player, "HasPiggy"); });
    const auto shown = [&] { return driver.Find("EntryList")->Children().size(); };
    ComeToRest();
    const auto before = shown();
    WrapErrors(Enqueue(game::CreateSetFlagCommand("HasPiggy", 1)));
    ComeToRest();
    EXPECT_EQ(shown(), before + 1);
}

} // namespace client
