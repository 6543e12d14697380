#include "game/GameTest.h"

namespace client {

class WordlyLobbyTest : public RunningGameTest {};

TEST_F(WordlyLobbyTest, TheCardLeadsToTheBoardAndBack) {
    driver.Tap("WordlyCarouselItem/play");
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
