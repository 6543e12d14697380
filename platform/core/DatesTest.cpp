#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"

#include <gtest/gtest.h>

using namespace std::chrono;

namespace platform {

TEST(DatesTest, DaysAreCountedFrom1970) {
    EXPECT_EQ(DayIndex(UnixEpoch), 0);
    EXPECT_EQ(DayIndex(UnixEpoch + 24h - TimeSpan(1)), 0);
    EXPECT_EQ(DayIndex(UnixEpoch + 24h), 1);
    const Time day = StartOf(2024y / 3 / 10);
    EXPECT_EQ(DayIndex(day + 23h), 19792);
    EXPECT_EQ(MonthIndex(day), "2024_3");
    EXPECT_EQ(MonthIndex(StartOf(2024y / 11 / 5)), "2024_11");
}

TEST(DatesTest, CountsWholeDaysBetweenTimes) {
    const Time start = StartOf(2024y / 3 / 10) + 6h;
    EXPECT_EQ(GetDaysSince(start, start + 36h), 1);
    EXPECT_EQ(GetDaysSince(start, start - 36h), -1);
    EXPECT_TRUE(AreSameDay(start, start + 17h));
    EXPECT_FALSE(AreSameDay(start, start + 18h));
}

TEST(DatesTest, FindsWeekdays) {
    const Time monday = StartOf(2024y / 3 / 11) + 10h;
    EXPECT_EQ(GetNextInstanceOfDayOfWeek(monday, Monday), StartOf(2024y / 3 / 18));
    EXPECT_EQ(GetNextInstanceOfDayOfWeek(monday, Sunday), StartOf(2024y / 3 / 17));
    EXPECT_EQ(GetPreviousInstanceOfDayOfWeek(monday, Monday), StartOf(2024y / 3 / 11));
    EXPECT_EQ(GetPreviousInstanceOfDayOfWeek(monday, Sunday), StartOf(2024y / 3 / 10));
    EXPECT_EQ(GetInstanceOfDayOfWeek(monday, Monday, 0), StartOf(2024y / 3 / 11));
    EXPECT_THROW(GetInstanceOfDayOfWeek(monday, Sunday, 0), std::invalid_argument);
}

TEST(DatesTest, ClampsUnixTimesToTheCalendar) {
    EXPECT_EQ(FromUnixTime(1'700'000'000), StartOf(2023y / 11 / 14) + 22h + 13min + 20s);
    EXPECT_EQ(ToUnixTime(FromUnixTime(1'700'000'000) + 500ms), 1'700'000'000.5);
    EXPECT_EQ(FromUnixTime(std::numeric_limits<std::int64_t>::max()), LatestTime);
}

TEST(DatesTest, ConvertsLocalTimesAcrossDaylightSavingChanges) {
    const struct {
        const char* zone;
        sys_days day;
        hours toUtcBefore, toUtcAfter;
    } cases[] = {{"Europe/Berlin", 2026y / 3 / 29, -1h, -2h},
                 {"Europe/Berlin", 2026y / 10 / 25, -2h, -1h},
                 {"America/New_York", 2026y / 3 / 8, 5h, 4h},
                 {"America/New_York", 2026y / 11 / 1, 4h, 5h}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.zone);
        const TestTimeZone timeZone(c.zone);
        const Time midnight = StartOf(c.day);
        EXPECT_EQ(FromLocalTime(midnight), midnight + c.toUtcBefore);
        EXPECT_EQ(FromLocalTime(midnight + 4h), midnight + 4h + c.toUtcAfter);
        EXPECT_EQ(ToLocalTime(midnight + 4h + c.toUtcAfter), midnight + 4h);
        const Time evening = midnight - 4h + c.toUtcBefore;
        EXPECT_EQ(NextClockTime(evening, 20h), midnight + 20h + c.toUtcAfter);
        for (Time now = evening; now < evening + 24h; now += 10min) {
            EXPECT_GT(NextClockTime(now, 90min), now) << (now - evening) / 1min;
            EXPECT_LE(NextClockTime(now, 90min), now + 25h) << (now - evening) / 1min;
        }
    }
}

} // namespace platform
