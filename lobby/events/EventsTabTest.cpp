#include "game/GameTest.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, TheEventsTabSaysWhatWaitsUntilItWasLookedAt) {
    EXPECT_FALSE(driver.IsShown("EventsTabContent"));
    HavePlayed(24);
    HomeEntries::Get().changed();
    ComeToRest();
    EXPECT_EQ(Read("tabContainer/NumberBadgeText"), "1");
    HomeEntries::Get().tabIsWanted("EVENTS", "test");
    ComeToRest();
    EXPECT_TRUE(driver.IsShown("SoloEventsCard"));
    EXPECT_FALSE(driver.IsShown("tabContainer/NumberBadgeText"));
}

} // namespace client
