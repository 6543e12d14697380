#include "economy/crowns_chest/CrownsChestCarouselItem.h"

#include "analytics/AnalyticsManager.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "game/GameTest.h"
#include "simulation/VideoReward.h"
#include "state/TestHook.h"
#include "ui/dialogs/AlertDialog.h"

namespace client {

class CrownsChestCardTest : public RunningGameTest {
protected:
    CrownsChestCardTest() {
        ServiceLocator::UI->SetBackground("UI/Looks/Sky");
        ServiceLocator::UI->AddHUDElement("UI/Carousel/CrownsChestCarouselItem");
    }
};

TEST_F(CrownsChestCardTest, AVideoFillsTheChestAndATapOpensIt) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    game::Player& record = GameState::Player->record;
    record.set_daily_point_count(8);
    const auto crownEvents = std::make_shared<std::vector<std::string>>();
    ServiceLocator::Analytics->AddProvider([crownEvents](StatsAction action, StatsProps properties) {
        if (action == StatsAction::crown) crownEvents->push_back(std::get<std::string>(properties[StatsProp::kingdom]));
    });
    const int before = CoinsHeld();
    driver.Wait(platform::Seconds(1.1));
    EXPECT_EQ(Read("progressBarText"), "8/10");
    {
        const game::TestHook noVideo(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        driver.Tap("video");
        EXPECT_EQ(record.daily_point_count(), 8);
    }
    driver.Tap("video");
    driver.Wait(platform::Seconds(.5));
    driver.Wait(platform::Seconds(1));
    driver.Tap("video");
    driver.Wait(platform::Seconds(2));
    driver.Tap("collect");
    WrapErrors(CrownsChestCarouselItem::BeginCollect()); // simulates a second tap
    EXPECT_EQ(record.daily_point_count(), 0);
    EXPECT_GT(CoinsHeld(), before);
    EXPECT_EQ(*crownEvents, (std::vector<std::string>{"earn", "earn", "complete"}));
    driver.Wait(platform::Seconds(3));
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<ChestOpenedDialog>());
    driver.Tap("take");

    *record.mutable_daily_point_turn_in_time() = game::ToTimestamp(GameTime::Now() - std::chrono::hours(18));
    driver.Wait(platform::Seconds(1.1));
    EXPECT_TRUE(driver.IsShown("CooldownState"));
}

TEST_F(CrownsChestCardTest, ShowsChestContentsAndExplainsThemOnTap) {
    driver.Wait(platform::Seconds(.1));
    EXPECT_EQ(Read("Quantity"), "x10");
    driver.Tap("CrownsChestCarouselItem");
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AlertDialog>());
}

} // namespace client
