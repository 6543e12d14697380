#include "app/util/TimeFormat.h"

#include "app/util/LocalText.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace client {

/// Replaces each localised text by its key and values, such as "ago_hours 3".
class TimeFormatTest : public testing::Test {
protected:
    TimeFormatTest() {
        SetLocalTextSource([](std::string_view key, const Substitutions& substitutions) {
            std::string text(key);
            for (const auto& [name, value] : substitutions) text += ' ' + value;
            return text;
        });
    }
    ~TimeFormatTest() override { SetLocalTextSource({}); }

    static constexpr auto day = 24h;
};

TEST_F(TimeFormatTest, LocalDurations) {
    EXPECT_EQ(FormatTime(day + 5min + 3s, 2), "timer_unit_days_short 1 timer_unit_minutes_short 5");
    EXPECT_EQ(FormatTime(day + 5min, 0), "timer_unit_days_short 1");
    EXPECT_EQ(FormatTime(1234 * day, 1), "timer_unit_days_short 1,234");
    EXPECT_EQ(FormatTime(0s, 4), "");
    EXPECT_EQ(FormatTime(-5min, 4), "");
    EXPECT_EQ(FormatTimeLeft(day + 5min, 3), "timer_unit_days_short 1");
    EXPECT_EQ(FormatTimeLeft(3h + 5min + 3s, 2), "timer_unit_hours_short 3 timer_unit_minutes_short 5");
    EXPECT_EQ(FormatTimeLeft(5s, 2), "timer_unit_seconds_short 5");
    EXPECT_EQ(FormatTimeLeft(-5min, 2), "");
    EXPECT_EQ(FormatTimeWithDays(day - 1s), "23:59:59");
    EXPECT_EQ(FormatTimeWithDays(day + 3h), "format_time_day 1 1 3 3");
    EXPECT_EQ(FormatTimeWithDays(2 * day), "format_time_day_plural 2 2 0 0");
}

TEST_F(TimeFormatTest, Ago) {
    const struct {
        TimeSpan span;
        const char* text;
    } cases[] = {
        {-5min, "ago_recent"},     {119s, "ago_recent"},      {120s, "ago_minutes 2"},     {1h, "ago_hour"},
        {2h, "ago_hour"},          {2h + 1s, "ago_hours 2"},  {24h + 1s, "ago_yesterday"}, {48h + 1s, "ago_days 2"},
        {15 * day, "ago_weeks 2"}, {400 * day, "ago_weeks 2"}};
    for (const auto& c : cases) EXPECT_EQ(FormatAgo(c.span), c.text);
}

TEST_F(TimeFormatTest, Clocks) {
    const struct {
        TimeSpan span;
        const char *digital, *withoutZeroHours, *minutes, *twoParts;
    } cases[] = {{2min + 3s, "00:02:03", "02:03", "02:03", "02:03"},
                 {1h, "01:00:00", "01:00:00", "60:00", "01:00"},
                 {9h + 5s, "09:00:05", "09:00:05", "540:05", "09:00"},
                 {123h + 4min + 5s, "123:04:05", "123:04:05", "7384:05", "123:04"},
                 {-5s, "00:00:00", "00:00", "00:00", "00:00"}};
    for (const auto& c : cases) {
        EXPECT_EQ(FormatTimeDigital(c.span), c.digital);
        EXPECT_EQ(FormatTimeDigitalExcludeZeroHours(c.span), c.withoutZeroHours);
        EXPECT_EQ(FormatTimeDigitalShort(c.span), c.minutes);
        EXPECT_EQ(FormatTimeDigitalTwoParts(c.span), c.twoParts);
    }
}

TEST_F(TimeFormatTest, ShortEnglish) {
    const struct {
        TimeSpan span;
        const char *shortText, *longer;
    } cases[] = {{3 * day + 20min, "3 days", "3 days, 0 hour"},
                 {3 * day + 5h, "3d 5 hr", "3 days, 5 hours"},
                 {day, "1 day", "1 day, 0 hour"},
                 {day + 1h, "1d 1h", "1 day, 1 hour"},
                 {day + 5h, "1d 5h", "1 day, 5 hours"},
                 {5h + 3min + 7s, "5h 3m", "5hr, 3min, 7s"},
                 {1h + 2min + 3s, "1h 2m", "1 hr, 2min, 3s"},
                 {1h, "1h 0m", "1 hr, 0min, 0s"},
                 {5min + 7s, "5:07", "5:07"},
                 {1min, "60s", "60s"},
                 {45'600ms, "46s", "45.6s"}};
    for (const auto& c : cases) {
        EXPECT_EQ(FormatTimeShort(c.span), c.shortText);
        EXPECT_EQ(FormatTimeShortLong(c.span), c.longer);
    }
    EXPECT_EQ(FormatTimeShort(3 * day + 5h, true), "3d, 5 hr");
}

} // namespace client
