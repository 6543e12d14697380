#include "game/GameTest.h"
#include "lobby/welcome_back/WelcomeBackPackDialog.h"
#include "platform/core/Dates.h"
#include "platform/devices/MessageHub.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

using std::chrono::hours;

class WelcomeBackTest : public RunningGameTest {
protected:
    WelcomeBackTest() {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(
            {{"welcome_back_pack", 1}, {"feature_daily_login_calendar", 0}})));
        GameState::Player->record.set_turns_completed(20);
        GameState::Player->record.mutable_daily_login_calendar_state()->set_is_eligible_v2(
            false); // disables the login calendar, which would open first
        RunUntilIdle();
    }
    /// Returns how many coins the player gets after this absence; 0 if there is no greeting.
    int CoinsAfterAbsence(int days) {
        const int coinsBefore = CoinsHeld();
        ComeBackAfter(hours(24 * days) + hours(1));
        ServiceLocator::UI->CloseAllDialogs();
        RunUntilIdle();
        return CoinsHeld() - coinsBefore;
    }
};

TEST_F(WelcomeBackTest, GivesOnePackPerAbsence) {
    GameState::Player->record.set_turns_completed(19);
    EXPECT_EQ(CoinsAfterAbsence(8), 0) << "no pack for players with fewer than 20 turns";
    GameState::Player->record.set_turns_completed(20);
    EXPECT_EQ(CoinsAfterAbsence(6), 0);
    EXPECT_EQ(CoinsAfterAbsence(8), 25);
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<WelcomeBackPackDialog>());
    const int coinsAfterMonth = CoinsAfterAbsence(30);
    EXPECT_GT(coinsAfterMonth, 25);
    EXPECT_EQ(CoinsAfterAbsence(8), 25);
}

TEST_F(WelcomeBackTest, KeepsPackIfGameRestartsBeforeDialog) {
    const int coinsBefore = CoinsHeld();
    engine->Pause();
    engine->Resume(hours(24 * 8));
    for (int i = 0; i < 600 && !driver.IsShown("LobbyScene"); ++i) engine->Step();
    ASSERT_EQ(CoinsHeld(), coinsBefore);
    Start(); // restarts the game before the greeting was shown
    ServiceLocator::UI->CloseAllDialogs();
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 25);
}

TEST_F(WelcomeBackTest, SchedulesNotificationsForAbsence) {
    engine->Pause();
    std::vector<std::string> scheduled;
    for (const auto& [id, notification] : platform::Devices::Get().messages.Scheduled())
        if (notification.data.contains("welcome_back_pack")) {
            scheduled.push_back(notification.data);
            const auto local = notification.fireTime + platform::UtcOffset(notification.fireTime);
            EXPECT_EQ(local - platform::GetStartOfDay(local), hours(9));
        }
    ASSERT_EQ(scheduled.size(), 2u);
    EXPECT_TRUE(scheduled[0].contains("days_7"));
    EXPECT_TRUE(scheduled[1].contains("days_30"));
    engine->Resume(hours(24));
    RunUntilIdle();
    engine->Pause();
    EXPECT_EQ(std::ranges::count_if(platform::Devices::Get().messages.Scheduled(),
                                    [](const auto& entry) { return entry.second.data.contains("welcome_back_pack"); }),
              2)
        << "notifications are replaced, not duplicated";
}

} // namespace client
