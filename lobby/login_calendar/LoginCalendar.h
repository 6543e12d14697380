#pragma once

#include "state/Commands.h"

namespace game {

// A run of days for newcomers: with each new day on his clock the player may take the next one, with its gift and
// perhaps a game that opens. A day that he is away is not lost, the run goes on where it was.

/// Whether the player has one: decided once, when his record was made.
bool HasLoginCalendar(const Player& player);
/// Whether his next day has come. The calendar's end knows the screen, as games may open behind the last gift.
bool IsNextCalendarDayDue(const Player& player, Time now);
/// The gifts of a day, counted from 0; null for one that only opens games.
const DailyLoginCalendarReward* FindCalendarReward(const LivePlayer& player, int day);

/// Begins the calendar, or notes that this player has none.
PlayerCommand CreateStartLoginCalendarCommand(bool isEligible);
/// The next day, if it has come; tells what was in it.
PlayerCommand CreateClaimCalendarDayCommand(bool grantRewards = true);
void AddLoginCalendarCommands(CommandTable& commands);

} // namespace game
