#include "platform/core/Dates.h"

#include <ctime>

using namespace std::chrono;

namespace platform {

double ToUnixTime(Time time) { return duration<double>(time - UnixEpoch).count(); }

Time FromUnixTime(std::int64_t seconds) {
    google::protobuf::Timestamp stamp; // ToTime clamps it to the years 1 to 9999
    stamp.set_seconds(seconds);
    return game::ToTime(stamp);
}

int DayIndex(Time time) { return int(duration_cast<days>(time - UnixEpoch).count()); }

std::string MonthIndex(Time time) {
    const year_month_day date(DayOf(time));
    return fmt::format("{}_{}", int(date.year()), unsigned(date.month()));
}

bool AreSameDay(Time one, Time other) { return DayOf(one) == DayOf(other); }
Time GetStartOfDay(Time time) { return StartOf(DayOf(time)); }
int GetDaysSince(Time start, Time end) { return int(duration_cast<days>(end - start).count()); }
Time GetPacificDate() { return UtcClock::now() - hours(7); }

Time GetInstanceOfDayOfWeek(Time time, weekday day, int dayOffset) {
    sys_days found = DayOf(time);
    if (dayOffset <= 0 && weekday(found) == day) return StartOf(found);
    if (dayOffset % 7 == 0)
        throw std::invalid_argument("Zero is an invalid dayOffset"); // a multiple of 7 never reaches another weekday
    do found += days(dayOffset);
    while (weekday(found) != day);
    return StartOf(found);
}
Time GetPreviousInstanceOfDayOfWeek(Time time, weekday day) { return GetInstanceOfDayOfWeek(time, day, -1); }
Time GetNextInstanceOfDayOfWeek(Time time, weekday day) { return GetInstanceOfDayOfWeek(time, day, 1); }

seconds UtcOffset(Time time) {
    const std::time_t timestamp = floor<seconds>(time - UnixEpoch).count();
    std::tm local{};
    return localtime_r(&timestamp, &local) ? seconds(local.tm_gmtoff) : 0s;
}
Time ToLocalTime(Time time) { return time + UtcOffset(time); }
Time FromLocalTime(Time local) {
    // The UTC offset may change on this day. Tries the offset of the day before, then that of the day after.
    const Time before = local - UtcOffset(local - days(1)), after = local - UtcOffset(local + days(1));
    if (before == after || ToLocalTime(before) == local) return before;
    // If neither offset matches, the clocks skip this local time when daylight saving begins. The offset of the day
    // before is used then.
    return ToLocalTime(after) == local ? after : before;
}
Time NextClockTime(Time after, TimeSpan sinceMidnight) {
    const Time localNow = ToLocalTime(after), timeToday = GetStartOfDay(localNow) + sinceMidnight;
    const Time next = FromLocalTime(timeToday > localNow ? timeToday : timeToday + days(1));
    // When clocks go back, the same time of day occurs twice. If the first occurrence is already over, the result is on
    // the next day.
    return next > after ? next : FromLocalTime(timeToday + days(1));
}

} // namespace platform
