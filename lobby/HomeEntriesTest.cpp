#include "ui/places/HomeEntries.h"

#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "game/GameTest.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

class HomeEntriesTest : public RunningGameTest {};

TEST_F(HomeEntriesTest, RejectsSecondEntryForSamePlace) {
    HomeEntries& home = HomeEntries::Get();
    EXPECT_THROW(home.AddEntry<CrownsChestCarouselItem>(HomeCard::CrownsChest, "UI/Carousel/CrownsChestCarouselItem"),
                 std::logic_error);
}

TEST_F(HomeEntriesTest, SignalsChangeOncePerFrame) {
    int changeCount = 0;
    HomeEntries::Get().changed.Add(HomeEntries::Get(), [&] { ++changeCount; });
    engine->Step();
    EXPECT_EQ(changeCount, 0);
    for (const char* flag : {"a", "b", "c"}) WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    RunUntilIdle();
    EXPECT_EQ(changeCount, 1);
}

} // namespace client
