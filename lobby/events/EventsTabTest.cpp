#include "game/GameTest.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, TheEventsTabSaysWhatWaitsUntilItWasLookedAt) {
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

TEST_F(RunningGameTest, WhatIsNewOnTheEventsTabWasSeenOnceThePageWasOpened) {
    UnlockByTurns(38);
    int begun = 1;
    for (int event = 1; event <= 2; ++event)
        HomeEntries::Get().Badge(HomeBadge::NewEvent, [&begun, event] { return event <= begun; });
    const auto isNew = [&] {
        HomeEntries::Get().changed();
        RunUntilIdle();
        return driver.IsShown("tabContainer/NewBadgeContainer");
    };
    EXPECT_TRUE(isNew());
    HomeEntries::Get().tabRequested("EVENTS", "test");
    RunUntilIdle();
    HomeEntries::Get().tabRequested("HOME", "test");
    EXPECT_FALSE(isNew());
    begun = 2;
    EXPECT_TRUE(isNew()) << "the badge returns when another event starts";
}

} // namespace client
