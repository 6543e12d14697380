#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "lobby/HomeEntries.h"
#include "state/Flags.h"

namespace client {

class WordlyLobbyTest : public RunningGameTest {};

TEST_F(WordlyLobbyTest, HomeLeadsToTheBoardAndBack) {
    EXPECT_FALSE(driver.IsShown("WordlyCarouselItem")) << "it opens with the sixth turn";
    game::IncTurnsCompletedForFeatures(*GameState::Player, 6);
    HomeEntries::Get().changed();
    EXPECT_TRUE(driver.IsShown("WordlyCarouselItem"));
    HomeEntries::Get().Go(game::KnownETs::FeatureWordly, "test");
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("HowToPlayDialog"));
    driver.Back();
    ComeToRest();
    driver.Type("crane");
    driver.Tap("EnterKey");
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("WordlyGameScreen"));
    driver.Back();
    ComeToRest();
    EXPECT_FALSE(driver.IsShown("WordlyGameScreen"));
    EXPECT_TRUE(driver.IsShown("PlayButton"));
}

} // namespace client
