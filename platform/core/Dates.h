#pragma once

#include "platform/core/Time.h"

#include <chrono>
#include <cstdint>
#include <string>

namespace platform {

/// Local times are also of type Time. They are stored as if the local date and time of day were UTC.

/// Seconds since 1970, with fraction.
double ToUnixTime(Time time);
Time FromUnixTime(std::int64_t seconds);

/// Whole days since 1970.
int DayIndex(Time time);
/// "2024_3" for March 2024.
std::string MonthIndex(Time time);
bool AreSameDay(Time one, Time other);

Time GetStartOfDay(Time time);
/// Whole days from start to end; negative if the end comes first.
int GetDaysSince(Time start, Time end);
/// Returns the current time in UTC-7, without daylight saving.
Time GetPacificDate();

/// Searches for this weekday, and returns the start of the day found. If `dayOffset` is 1, searches forwards from the
/// day after `time`. If it is -1, searches backwards from the day of `time` itself.
Time GetInstanceOfDayOfWeek(Time time, std::chrono::weekday day, int dayOffset);
Time GetPreviousInstanceOfDayOfWeek(Time time, std::chrono::weekday day);
Time GetNextInstanceOfDayOfWeek(Time time, std::chrono::weekday day);

/// Returns how far the device's time zone is ahead of UTC at the given time.
std::chrono::seconds UtcOffset(Time time);
/// Converts a UTC time to the device's local time.
Time ToLocalTime(Time time);
/// Converts the device's local time to UTC. If the local time occurs twice because the clock is set back, returns the
/// first occurrence.
Time FromLocalTime(Time local);
/// Returns the first time after `after` at which the device's clock shows this time of day. If the clock is set back
/// and shows it twice, only the first occurrence counts.
Time NextClockTime(Time after, TimeSpan sinceMidnight);

} // namespace platform

namespace game {
using platform::FromUnixTime;
}
namespace client {
using platform::FromUnixTime;
}
