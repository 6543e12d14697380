#pragma once

#include "platform/core/Time.h"

#include <chrono>
#include <cstdint>
#include <string>

namespace platform {

/// Functions for days and dates. They also accept local times, which are stored as if they were UTC. Argument-dependent
/// lookup finds the functions from any namespace.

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

/// Steps `dayOffset` days at a time until the weekday matches, and returns the start of that day. If `dayOffset` is 0
/// or negative, the day of `time` itself counts too. Throws if the steps never reach the weekday, since they are whole
/// weeks or 0.
Time GetInstanceOfDayOfWeek(Time time, std::chrono::weekday day, int dayOffset);
Time GetPreviousInstanceOfDayOfWeek(Time time, std::chrono::weekday day);
Time GetNextInstanceOfDayOfWeek(Time time, std::chrono::weekday day);

/// Returns how far the device's time zone is ahead of UTC at the given time.
std::chrono::seconds UtcOffset(Time time);
/// Converts a UTC time to the device's local time.
Time ToLocalTime(Time time);
/// Converts a local time to UTC. When the clock is set back, it shows some times twice: returns the first of the two.
/// When the clock is set forward, it skips some times: returns the time at which it shows one hour more.
Time FromLocalTime(Time local);
/// Returns the first time after `after` at which the device's clock shows this time of day.
Time NextClockTime(Time after, TimeSpan sinceMidnight);

} // namespace platform

namespace game {
using platform::FromUnixTime;
}
namespace client {
using platform::FromUnixTime;
}
