#include "game/GameTest.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, EachDailyGameBeginsFromItsCard) {
    UnlockByTurns(100);
    const struct {
        const char *card, *button, *screen;
    } cases[] = {{"UI/Solo/SoloEventsCard", "card/month", "SoloMetaView"},
                 {"UI/Carousel/SoloCarouselItem", "card/play", "SoloGameScreen"},
                 {"UI/Carousel/WordlyCarouselItem", "card/play", "WordlyGameScreen"},
                 {"UI/Carousel/WordJumbleCarouselItem", "playJumble", "WordJumbleView"},
                 {"UI/Carousel/VaravCarouselItem", "playLetters", "VaravView"}};
    std::set<std::string> offered;
    for (const auto* card : HomeEntries::Get().FindAllVisible<HomeCard>()) offered.insert(card->layout);
    for (const auto* card : HomeEntries::Get().FindAllVisible<EventsCard>()) offered.insert(card->layout);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.card);
        EXPECT_TRUE(offered.contains(c.card));
        TapCard(c.card, c.button);
        EXPECT_TRUE(driver.IsShown(c.screen));
        CloseOpenDialogs(); // closes the dialog with the rules, which is shown when a game is opened for the first time
        PressBack();
    }
}

} // namespace client
