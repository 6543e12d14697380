#pragma once

#include "platform/core/Time.h"

namespace game {

class Player;

// A day begins at midnight in the player's time zone.

/// Returns the number of the local date, counted in days from 1 January 2022.
int LocalDayNumber(Time now);
/// Returns the day number of a time that is already converted to local time.
int DayNumberOf(Time local);
/// Returns the next midnight in the local time zone, or the one `daysMore` days later. With -1, this is the start of
/// today.
Time NextLocalMidnight(Time now, int daysMore = 0);
/// Maximum number of days by which the local date can go back when a player travels.
constexpr int MaxDaysBack = 1;
/// Whether a new day has begun since `lastDay`. If the date has gone back by up to MaxDaysBack, the player has
/// travelled, and no new day has begun.
constexpr bool IsNewDay(int today, int lastDay) { return today > lastDay || today < lastDay - MaxDaysBack; }

// `streak` is the name of a daily streak, such as "solo".

/// Returns the player's local time. If the player last continued the streak in another time zone, returns the earlier
/// of the local times in the two zones.
Time StreakTime(const Player& player, const std::string& streak, Time now);
/// Stores the current time zone as the one where the player last continued the streak.
void RecordStreakDay(Player& player, const std::string& streak, Time now);

/// Whether the time `end` has passed. A time more than `maxDuration` in the future was stored while the clock was
/// wrong, and also counts as passed.
constexpr bool IsOver(Time end, TimeSpan maxDuration, Time now) { return end <= now || end - now > maxDuration; }

/// Returns the start of the hour `hour`, from 0 to 23, in the player's local time. Uses today's hour until it has
/// ended, then tomorrow's. During the hour, the returned time is in the past.
Time NextLocalHour(const Player& player, int hour, Time now);
/// The time of the next change of the daily puzzle, and that of the latest one. The puzzle changes at eight in the
/// morning, local time.
Time NextPuzzleDate(const Player& player, Time now);
Time CurrPuzzleDate(const Player& player, Time now);

} // namespace game
