#include "ui/places/HomeEntries.h"

#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "game/GameTest.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

class HomeEntriesTest : public RunningGameTest {};

TEST_F(HomeEntriesTest, APlaceHasOneEntry) {
    HomeEntries& home = HomeEntries::Get();
    EXPECT_THROW(home.Show<CrownsChestCarouselItem>(HomeCard::CrownsChest, "UI/Carousel/CrownsChestCarouselItem"),
                 std::logic_error);
}

TEST_F(HomeEntriesTest, AsksOnceAfterAllCommandsOfAFrame) {
    int asked = 0;
    HomeEntries::Get().changed.Add(HomeEntries::Get(), [&] { ++asked; });
    engine->Step();
    EXPECT_EQ(asked, 0);
    for (const char* flag : {"a", "b", "c"}) WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    RunUntilIdle();
    EXPECT_EQ(asked, 1);
}

} // namespace client
