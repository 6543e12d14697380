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
    static std::vector<std::string> Planned() {
        std::vector<std::string> texts;
        for (const auto& [id, notification] : platform::Devices::Get().messages.Scheduled())
            texts.push_back(notification.text);
        return texts;
    }
    static void Remind(std::chrono::seconds after, const char* text) {
        LocalNotifManager::Get().Add(
            {"tea", "", [=](const ScheduleReminder& schedule) { schedule(GameTime::Now() + after, "", text); }});
    }
};

TEST_F(RemindersTest, AreAllPlannedAnewWhenThePlayerLeaves) {
    game::IncTurnsCompletedForFeatures(*GameState::Player, 6); // unlocks the word of the day
    engine->Pause();
    EXPECT_TRUE(Contains(Planned(), "There's a new word to guess!"));
    const size_t before = Planned().size();
    engine->Resume(1s);
    Remind(60s, "another");
    Remind(4h + 40s, "in the evening");
    LocalNotifManager::Get().Add({"tea", "", [](const auto&) { throw std::runtime_error("broken"); }});
    Remind(30s, "first");
    Remind(9s, "too soon");
    engine->Pause();
    EXPECT_EQ(Planned()[0], "first");
    EXPECT_EQ(Planned()[1], "another");
    EXPECT_EQ(Planned().size(), before + 3);
}

TEST_F(RemindersTest, AskNobodyForWhatHeDoesNowOrCouldDoLongAgo) {
    Remind(60s, "first");
    engine->Pause();
    ASSERT_GT(Planned().size(), 1u);
    engine->Resume(2min);
    EXPECT_EQ(Planned(), std::vector<std::string>{"first"})
        << "resuming the game must cancel the reminders that are not due yet";
    Remind(60s, "first");
    engine->Pause();
    Start(); // closes the game and immediately opens it again
    EXPECT_EQ(Planned(), std::vector<std::string>());
    Remind(60s, "first");
    engine->Pause();
    engine->Resume(48h);
    RunUntilIdle();
    EXPECT_FALSE(Contains(Planned(), "first"));
}

TEST_F(RemindersTest, WhatIsDueAtNightComesInTheMorningOneAfterTheOther) {
    const auto now = GameTime::Now();
    const auto midnight = platform::GetStartOfDay(platform::ToLocalTime(now)) + 24h - platform::ToLocalTime(now);
    const auto after = std::chrono::duration_cast<std::chrono::seconds>(midnight);
    Remind(after + 3h, "at three");
    Remind(after + 2h, "at two");
    engine->Pause();
    std::vector<std::pair<std::string, platform::Time>> seen;
    for (const auto& [id, planned] : platform::Devices::Get().messages.Scheduled())
        if (planned.text.starts_with("at t")) seen.emplace_back(planned.text, planned.fireTime);
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_EQ(seen[0].first, "at two");
    EXPECT_GE(seen[0].second - platform::UtcClock::now(), midnight + 8h - 1min);
    EXPECT_GE(seen[1].second - seen[0].second, 10min);
}

TEST(DecentHourTest, NobodyIsWoken) {
    const platform::Time midnight = platform::GetStartOfDay(platform::UtcClock::now());
    const auto offset = platform::UtcOffset(midnight);
    const struct {
        std::chrono::minutes leaves, planned, comes; // times in the player's time zone
    } cases[] = {{12h, 15h, 15h}, {12h, 22h, 32h}, {20h, 27h, 32h}, {23h, 23h + 30min, 23h + 30min}, {20h, 32h, 32h}};
    for (const auto& [leaves, planned, comes] : cases)
        EXPECT_EQ(PostponeFromNight(midnight - offset + planned, midnight - offset + leaves), midnight - offset + comes)
            << planned.count();
}

} // namespace client
