#include "state/EngagementMods.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "content/TestTemplates.h"
#include "simulation/TestSimulation.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

class EngagementModsTest : public testing::Test {
protected:
    EngagementModsTest() {
        client::GameState::Player = player;
        client::ServiceLocator::SimulationManager = simulation;
        client::ServiceLocator::Time = std::make_shared<client::TimeManager>();
        AddEngagementModCommands(simulation->commands);
        templates->Add(7, "e_mod", R"({"engagementMod": {"dailyTurnsAvg": {"minDays": 2, "avgDays": 3}, "modValues":
            [{"maxThreshold": 10, "value": 0.5}, {"minThreshold": 10, "value": 1.5}]}})");
    }
    ~EngagementModsTest() override { platform::MainLoop::Get().CancelAllWaits(); }

    void SetTurnsPerDay(std::initializer_list<int> turnsPerDay) {
        player->record.mutable_recent_days_turns_played()->Assign(turnsPerDay.begin(), turnsPerDay.end());
    }

    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
    const std::shared_ptr<client::TestSimulation> simulation = std::make_shared<client::TestSimulation>();
    const Time now;
};

TEST_F(EngagementModsTest, RecentActivityDecidesTheFactor) {
    const struct {
        const char* name;
        std::initializer_list<int> days;
        float factor;
    } cases[] = {{"too few days", {50}, .5f},
                 {"on the border", {10, 10, 10}, .5f},
                 {"the average is rounded down", {11, 10}, .5f},
                 {"no upper end", {50, 50, 50}, 1.5f},
                 {"only the latest", {0, 0, 0, 20, 20, 20}, 1.5f}};
    for (const auto& c : cases) {
        SetTurnsPerDay(c.days);
        EXPECT_EQ(TryGetEngagementModValue(*player, 7, c.name, now), c.factor) << c.name;
    }
    EXPECT_EQ(TryGetEngagementModValue(*player, 8, "no such record", now), std::nullopt);
}

TEST_F(EngagementModsTest, AFactorStaysUntilItIsRefreshedOrCleared) {
    SetTurnsPerDay({1, 1});
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 5, 7, "dau", now), 2) << "2.5 is rounded to the even number";
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 7, 7, "dau", now), 4);
    SetTurnsPerDay({50, 50});
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 4.f, 7, "dau", now), 2);
    ForceRefreshEngagementModValue(*player, 7, "dau", now);
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 4.f, 7, "dau", now), 6);
    SetTurnsPerDay({1, 1});
    WrapErrors(ClearEngagementModValue("dau"));
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 4.f, 7, "dau", now), 2);
    EXPECT_EQ(GetValueModifiedByEngagement(*player, 5, 8, "other", now), 5);
    WrapErrors(client::Enqueue(CreateForceResetAllEngagementModValuesCommand()));
    EXPECT_TRUE(player->record.engagement_mod_values().empty());
}

class ContentDatesTest : public testing::Test {
protected:
    ContentDatesTest() { client::ServiceLocator::Time = time; }
    ~ContentDatesTest() override { client::ServiceLocator::Time.reset(); }

    const std::shared_ptr<client::TimeManager> time = std::make_shared<client::TimeManager>();
};

TEST_F(ContentDatesTest, ConvertToTimesAndBack) {
    const Time moment = platform::StartOf(2024y / 2 / 29) + 23h + 59min + 59s;
    const Date date = FromDateTime(moment + 750ms, DateType_Local);
    EXPECT_EQ(date.ShortDebugString(),
              "year: 2024 month: 2 day: 29 hour: 23 minute: 59 second: 59 type: DateType_Local");
    EXPECT_EQ(ToDateTime(date), moment);

    Date invalidDate = date;
    invalidDate.set_day(30);
    EXPECT_THROW(ToDateTime(invalidDate), std::out_of_range);
    EXPECT_THROW(IsPast(Date()), std::out_of_range) << "an incomplete date cannot be compared";
}

TEST_F(ContentDatesTest, CompareWithTheClockTheyMean) {
    const Date now = FromDateTime(client::GameTime::Now(), DateType_Utc);
    EXPECT_TRUE(IsPast(now));
    EXPECT_TRUE(IsFuture(FromDateTime(client::GameTime::Now() + 2s, DateType_Utc)));
    EXPECT_TRUE(IsPast(FromDateTime(client::GameTime::NowLocal(), DateType_Local)));

    Date march;
    march.set_month(3);
    ConvertZerosToNow(march, true, true, true);
    EXPECT_EQ(march.year(), now.year());
    EXPECT_EQ(march.month(), 3);
    EXPECT_EQ(march.day(), now.day());
    EXPECT_EQ(march.hour(), 0);
}

} // namespace game
