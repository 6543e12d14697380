#pragma once

#include "platform/core/Time.h"

namespace game {

class Player;

// Days begin at midnight local time, for all daily games and limits.

/// Returns the number of days from 1 January 2022 to the local date.
int LocalDayNumber(Time now);
/// Returns the day number of a local time.
int DayNumberOf(Time local);
/// Returns the next midnight, local time.
Time NextDay(Time now);
/// Maximum number of days by which the local date of a traveller can go back. Time zones differ by up to 26 hours, but
/// the journey itself takes several hours.
constexpr int MaxDaysBack = 1;
/// Whether a day has begun since `lastDay`. A date that goes back by up to MaxDaysBack is due to a journey west; a
/// `lastDay` further ahead is due to a wrong clock.
constexpr bool IsNewDay(int today, int lastDay) { return today > lastDay || today < lastDay - MaxDaysBack; }

// Daily streaks, such as "solo". A journey east can skip a date, so a day counts as missed only if it is over both in
// the current time zone and in that of the streak's last day.

/// Returns the time to compare with the end of a streak: the earlier of the two local times.
Time StreakTime(const Player& player, const std::string& streak, Time now);
/// Records the current time zone as that of the streak's last day.
void RecordStreakDay(Player& player, const std::string& streak, Time now);

/// Whether a stored time has been reached. Also returns true if it is more than `longest` in the future: it was then
/// stored while the clock was wrong, and would lock something for years.
constexpr bool IsOver(Time end, TimeSpan longest, Time now) { return end <= now || end - now > longest; }

/// Returns when the player's clock next shows this hour; the start of the current hour if it does now.
Time NextLocalHour(const Player& player, int hour, Time now);
/// Return when the daily puzzle changes next, and when it changed last: at eight in the morning, local time.
Time NextPuzzleDate(const Player& player, Time now);
Time CurrPuzzleDate(const Player& player, Time now);

} // namespace game
