#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "platform/devices/MessageHub.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, ShowsOneOverdueNotificationAndOpensItsFeature) {
    SimulateNotifications();
    platform::Devices::Get().bridge.Serve(
        "MessageHub.AskPermission",
        [](platform::json::object) -> platform::Task<platform::DeviceResult<platform::json::value>> {
            co_return platform::json::value(true);
        });
    UnlockByTurns(26);
    engine->Pause();
    for (const auto& [id, reminder] : platform::Devices::Get().messages.Scheduled())
        EXPECT_FALSE(reminder.text.contains("We kept something"))
            << "no notification about a pack that the player does not get";
    engine->Resume(std::chrono::hours(24 * 6));
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("ConfirmDialog"));
    Tap("ConfirmDialog/GreenButton");
    EXPECT_FALSE(driver.IsShown("ConfirmDialog")) << "only one notification is shown";
    // Each of these screens belongs to a notification that is due on that day.
    EXPECT_TRUE(driver.IsShown("DailyLoginCalendarDialog2") || driver.IsShown("VaravView") ||
                driver.IsShown("DailyBonusRandomCardsDialog"));
}

TEST_F(RunningGameTest, SimulatedNotificationOmitsEmoji) {
    SimulateNotifications();
    platform::MessageHub& hub = platform::Devices::Get().messages;
    engine->Pause();
    hub.CancelAll();
    hub.Schedule({.title = "💎Challenge: Ёжик № 3 played!", .fireTime = platform::UtcClock::now()});
    engine->Resume(std::chrono::minutes(1));
    RunUntilIdle();
    const auto* title = driver.Find("ConfirmDialog/HeaderText");
    ASSERT_TRUE(title);
    EXPECT_EQ(title->Get<platform::Text>()->GetText(), "Challenge: Ёжик № 3 played!");
}

TEST_F(RunningGameTest, NotificationWaitsUntilPlayerReturnsHome) {
    SimulateNotifications();
    UnlockByTurns(26);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureVarav, "test");
    RunUntilIdle();
    Tap("play"); // closes the dialog with the rules
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("VaravView") && !ServiceLocator::UI->IsDialogOpen());
    platform::MessageHub& hub = platform::Devices::Get().messages;
    hub.CancelAll();
    hub.Schedule({.title = "Your turn", .fireTime = platform::UtcClock::now()});
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("ConfirmDialog"));
    PressBack();
    for (int i = 0; i < 5 && !driver.IsShown("ConfirmDialog"); ++i) {
        RunUntilIdle();
        if (!driver.IsShown("ConfirmDialog")) PressBack(); // closes other dialogs that the home screen opens first
    }
    EXPECT_TRUE(driver.IsShown("ConfirmDialog"));
    PressBack();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("ConfirmDialog")) << "a notification is shown only once";
}

} // namespace client
