#pragma once

#include "platform/core/Time.h"

namespace game {

class Player;

// Dates of daily games and limits. A day begins at midnight in the player's time zone. Only the daily puzzle changes at
// another time.

/// Returns the number of the local date, counted in days from 1 January 2022.
int LocalDayNumber(Time now);
/// Returns the day number of a time that is already converted to local time.
int DayNumberOf(Time local);
/// Returns the next midnight in the local time zone.
Time NextDay(Time now);
/// Maximum number of days by which the local date can go back when a player travels. Time zones differ by up to 26
/// hours, but the journey itself takes several hours.
constexpr int MaxDaysBack = 1;
/// Whether a new day has begun since `lastDay`. If the date went back by up to MaxDaysBack, the player has travelled
/// west, and it is not a new day. If `lastDay` is further in the future, it was stored while the clock was wrong, and
/// it is a new day.
constexpr bool IsNewDay(int today, int lastDay) { return today > lastDay || today < lastDay - MaxDaysBack; }

// Time zones of daily streaks. Each streak has a name, such as "solo". A player who travels east can skip a date. So a
// day counts as missed only if it is over both in the current time zone and in the one where the player last continued
// the streak.

/// Returns the local time that decides whether a streak has ended. The player may have travelled since the last day of
/// the streak. So this is the earlier of two local times: the one here, and the one in the time zone of that day.
Time StreakTime(const Player& player, const std::string& streak, Time now);
/// Stores the current time zone as the one where the player last continued the streak.
void RecordStreakDay(Player& player, const std::string& streak, Time now);

/// Whether the time `end` has been reached. Also returns true if `end` is more than `maxDuration` in the future,
/// because such a time was stored while the clock was wrong.
constexpr bool IsOver(Time end, TimeSpan maxDuration, Time now) { return end <= now || end - now > maxDuration; }

/// Returns the next time at which the player's clock shows `hour` o'clock. Until that hour is over, returns its start,
/// which may be in the past.
Time NextLocalHour(const Player& player, int hour, Time now);
/// These return the time of the next and of the latest change of the daily puzzle. It changes at eight in the morning,
/// local time.
Time NextPuzzleDate(const Player& player, Time now);
Time CurrPuzzleDate(const Player& player, Time now);

} // namespace game
