#pragma once

#include "platform/core/Time.h"

namespace game {

class Player;

// One rule for all games and limits of a day: it begins at midnight on the player's own clock.

/// The day by the device's calendar, counted from 1 January 2022.
int LocalDayNumber(Time now);
/// The same for a moment that is local already.
int DayNumberOf(Time local);
/// The midnight that ends the day.
Time NextDay(Time now);
/// How many dates a traveller may see again: no two clocks of the world are further apart than 26 hours, and the
/// journey takes some of them.
constexpr int JourneyDays = 1;
/// Whether today is a new day after the last one that was noted. Who travels west sees past days again, which are none;
/// a day that lies further ahead was noted while the clock was wrong.
constexpr bool IsNewDay(int today, int lastDay) { return today > lastDay || today < lastDay - JourneyDays; }

// Streaks of days, "solo" for one. Who travels east loses a date that he never had, so a day is missed only when it is
// missed by both clocks: the one here, and the one of the place where the last day counted.

/// What is held against the end of a streak: the local time of the clock that is behind.
Time StreakTime(const Player& player, const std::string& streak, Time now);
/// A day counts for the streak here and now.
void NoteStreakDay(Player& player, const std::string& streak, Time now);

/// Whether the wait for a stored moment is over. None is longer than its period: what lies further ahead was noted
/// while the clock was wrong, and would lock something for years.
constexpr bool IsOver(Time end, TimeSpan longest, Time now) { return end <= now || end - now > longest; }

/// When the player's clock next shows this hour; an hour that has begun counts.
Time NextLocalHour(const Player& player, int hour, Time now);
/// The daily puzzle changes at eight in the morning.
Time NextPuzzleDate(const Player& player, Time now);
Time CurrPuzzleDate(const Player& player, Time now);

} // namespace game
