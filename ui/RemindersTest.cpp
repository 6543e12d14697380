#include "ui/Reminders.h"
#include "app/util/Lists.h"
#include "game/GameTest.h"
#include "platform/core/Dates.h"
#include "platform/devices/MessageHub.h"
#include "state/Flags.h"

namespace client {

using namespace std::chrono_literals;

class RemindersTest : public RunningGameTest {
protected:
    /// Returns the texts of planned reminders, in the order in which they will be shown.
    static std::vector<std::string> ScheduledTexts() {
        std::vector<std::string> texts;
        for (const auto& [id, notification] : platform::Devices::Get().messages.Scheduled())
            texts.push_back(notification.text);
        return texts;
    }
    static void AddReminder(std::chrono::seconds after, const char* text) {
        LocalNotifManager::Get().Add(
            {"tea", "", [=](const ScheduleReminder& schedule) { schedule(GameTime::Now() + after, "", text); }});
    }
};

TEST_F(RemindersTest, AreRescheduledWhenGameIsSuspended) {
    game::IncTurnsCompletedForFeatures(*GameState::Player, 6); // unlocks the word of the day
    engine->Pause();
    EXPECT_TRUE(Contains(ScheduledTexts(), "There's a new word to guess!"));
    const size_t before = ScheduledTexts().size();
    engine->Resume(1s);
    AddReminder(60s, "another");
    AddReminder(4h + 40s, "in the evening");
    LocalNotifManager::Get().Add({"tea", "", [](const auto&) { throw std::runtime_error("broken"); }});
    AddReminder(30s, "first");
    AddReminder(9s, "too soon");
    engine->Pause();
    EXPECT_EQ(ScheduledTexts()[0], "first");
    EXPECT_EQ(ScheduledTexts()[1], "another");
    EXPECT_EQ(ScheduledTexts().size(), before + 3);
}

TEST_F(RemindersTest, AreCancelledIfNotDueOrOutdated) {
    AddReminder(60s, "first");
    engine->Pause();
    ASSERT_GT(ScheduledTexts().size(), 1u);
    engine->Resume(2min);
    EXPECT_EQ(ScheduledTexts(), std::vector<std::string>{"first"})
        << "resuming the game must cancel the reminders that are not due yet";
    AddReminder(60s, "first");
    engine->Pause();
    Start(); // closes the game and immediately opens it again
    EXPECT_EQ(ScheduledTexts(), std::vector<std::string>());
    AddReminder(60s, "first");
    engine->Pause();
    engine->Resume(48h);
    RunUntilIdle();
    EXPECT_FALSE(Contains(ScheduledTexts(), "first"));
}

TEST_F(RemindersTest, ArePostponedFromNightToMorning) {
    const auto now = GameTime::Now();
    const auto midnight = platform::GetStartOfDay(platform::ToLocalTime(now)) + 24h - platform::ToLocalTime(now);
    const auto untilMidnight = std::chrono::duration_cast<std::chrono::seconds>(midnight);
    AddReminder(untilMidnight + 3h, "at three");
    AddReminder(untilMidnight + 2h, "at two");
    engine->Pause();
    std::vector<std::pair<std::string, platform::Time>> postponed;
    for (const auto& [id, planned] : platform::Devices::Get().messages.Scheduled())
        if (planned.text.starts_with("at t")) postponed.emplace_back(planned.text, planned.fireTime);
    ASSERT_EQ(postponed.size(), 2u);
    EXPECT_EQ(postponed[0].first, "at two");
    EXPECT_GE(postponed[0].second - platform::UtcClock::now(), midnight + 8h - 1min);
    EXPECT_GE(postponed[1].second - postponed[0].second, 10min);
}

TEST(PostponeFromNightTest, MovesOnlyNightTimes) {
    const platform::Time midnight = platform::GetStartOfDay(platform::UtcClock::now());
    const auto offset = platform::UtcOffset(midnight);
    const struct {
        std::chrono::minutes suspendedAt, scheduledFor, expected; // time since midnight in the player's time zone
    } cases[] = {{12h, 15h, 15h}, {12h, 22h, 32h}, {20h, 27h, 32h}, {23h, 23h + 30min, 23h + 30min}, {20h, 32h, 32h}};
    for (const auto& [suspendedAt, scheduledFor, expected] : cases)
        EXPECT_EQ(PostponeFromNight(midnight - offset + scheduledFor, midnight - offset + suspendedAt),
                  midnight - offset + expected)
            << scheduledFor.count();
}

} // namespace client
