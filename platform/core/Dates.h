#pragma once

#include "platform/core/Time.h"

#include <chrono>
#include <cstdint>
#include <string>

namespace platform {

/// Days and dates of moments. A moment on the device's own calendar, such as the game's local time, is written as the
/// Time that reads the same, so all of this works on both. The functions are found by their argument, from any
/// namespace.

/// Seconds since 1970, with fraction.
double ToUnixTime(Time time);
Time FromUnixTime(std::int64_t seconds);

/// Whole days since 1970.
int DayIndex(Time time);
/// "2024_3" for March 2024.
std::string MonthIndex(Time time);
bool AreSameDay(Time one, Time other);

Time GetStartOfDay(Time time);
/// Whole days that lie between, negative when the end comes first.
int GetDaysSince(Time start, Time end);
/// Seven hours behind the device's clock, the whole year round.
Time GetPacificDate();

/// Goes on or back from a moment in steps of so many days until it finds the weekday, and gives the start of that day.
/// Going back, the moment's own day counts too.
Time GetInstanceOfDayOfWeek(Time time, std::chrono::weekday day, int dayOffset);
Time GetPreviousInstanceOfDayOfWeek(Time time, std::chrono::weekday day);
Time GetNextInstanceOfDayOfWeek(Time time, std::chrono::weekday day);

/// How far the device's time zone is ahead of UTC at that moment.
std::chrono::seconds UtcOffset(Time time);
/// What the device's calendar and clock show at that moment.
Time LocalTimeOf(Time time);
/// The first moment at which they show that, or something later where summer time leaves it out.
Time MomentOfLocalTime(Time local);
/// The next moment at which the clock shows that time of the day.
Time NextClockTime(Time after, TimeSpan sinceMidnight);

} // namespace platform

namespace game {
using platform::FromUnixTime;
}
namespace client {
using platform::FromUnixTime;
}
