#include "game/GameTest.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, TabBadgeCountsClaimableRewardsUntilOpened) {
    EXPECT_FALSE(driver.IsShown("EventsTabContent"));
    UnlockByTurns(38);
    HomeEntries::Get().changed();
    RunUntilIdle();
    EXPECT_EQ(Read("tabContainer/NumberBadgeText"), "1");
    HomeEntries::Get().tabRequested("EVENTS", "test");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("SoloEventsCard"));
    EXPECT_FALSE(driver.IsShown("tabContainer/NumberBadgeText"));
}

TEST_F(RunningGameTest, OpeningEventsTabClearsNewBadge) {
    UnlockByTurns(38);
    int startedEvents = 1;
    for (int event = 1; event <= 2; ++event)
        HomeEntries::Get().AddBadge(HomeBadge::NewEvent, [&startedEvents, event] { return event <= startedEvents; });
    const auto isNewBadgeShown = [&] {
        HomeEntries::Get().changed();
        RunUntilIdle();
        return driver.IsShown("tabContainer/NewBadgeContainer");
    };
    EXPECT_TRUE(isNewBadgeShown());
    HomeEntries::Get().tabRequested("EVENTS", "test");
    RunUntilIdle();
    HomeEntries::Get().tabRequested("HOME", "test");
    EXPECT_FALSE(isNewBadgeShown());
    startedEvents = 2;
    EXPECT_TRUE(isNewBadgeShown()) << "the badge returns when another event starts";
}

} // namespace client
