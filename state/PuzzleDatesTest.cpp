#include "state/PuzzleDates.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"

#include <gtest/gtest.h>

using namespace std::chrono;

namespace game {

TEST(PuzzleDatesTest, EachDayEndsWhereTheNextBegins) {
    // In the first three time zones, summer time begins at midnight, so that a day begins at 1:00. When it ends, the
    // hour before or after midnight occurs twice.
    for (const char* zone : {"America/Santiago", "America/Havana", "Atlantic/Azores", "Europe/Berlin"}) {
        SCOPED_TRACE(zone);
        const platform::TestTimeZone timeZone(zone);
        for (Time now = platform::StartOf(2027y / 1 / 1); now < platform::StartOf(2028y / 1 / 1); now += 30min) {
            const Time next = NextLocalMidnight(now);
            ASSERT_GT(next, now);
            ASSERT_EQ(next, NextClockTime(now, {}));
            ASSERT_EQ(LocalDayNumber(next), LocalDayNumber(now) + 1) << platform::ToIsoText(now);
            ASSERT_EQ(LocalDayNumber(next - 1s), LocalDayNumber(now)) << platform::ToIsoText(now);
        }
    }
}

TEST(PuzzleDatesTest, TravellingStartsNoNewDay) {
    Time now = platform::StartOf(2027y / 6 / 2) + 10h + 30min;
    int last = -1;
    const auto isNewIn = [&](const char* zone) {
        const platform::TestTimeZone timeZone(zone);
        const int today = LocalDayNumber(now);
        return IsNewDay(today, last) && (last = today);
    };
    EXPECT_TRUE(isNewIn("Pacific/Kiritimati")); // the local date is 3 June
    now += 12h;                                 // the player travels for 12 hours
    EXPECT_FALSE(isNewIn("Etc/GMT+12"));        // the local date is 2 June
    EXPECT_FALSE(isNewIn("Pacific/Kiritimati"));
    last += 2;
    EXPECT_TRUE(isNewIn("Pacific/Kiritimati")) << "the clock had been two days ahead, and was corrected";
}

} // namespace game
