#pragma once

#include "state/Commands.h"

namespace game {

// Rules of the login calendar for new players. On each calendar date, the player can claim the next day of the
// calendar: a gift, and sometimes a new feature. A player who is absent misses nothing, because the calendar continues
// with the next unclaimed day.

/// Whether the player has a calendar. This is decided only once, at the first start of the game with this feature. Only
/// new players get a calendar.
bool HasLoginCalendar(const Player& player);
/// Whether the time has come to claim the next day of the calendar. Does not check whether the player has a calendar,
/// or whether it has any days left: DailyLoginCalendarManager knows its length.
bool IsNextCalendarDayDue(const Player& player, Time now);
/// Returns the gifts of a day; null if it has none. The first day is 0.
const DailyLoginCalendarReward* FindCalendarReward(const LivePlayer& player, int day);

/// Starts the calendar if `isEligible` is true. Otherwise records that this player never gets one.
PlayerCommand CreateStartLoginCalendarCommand(bool isEligible);
/// Claims the next day of the calendar. If `grantRewards` is false, claims it without its gifts.
PlayerCommand CreateClaimCalendarDayCommand(bool grantRewards = true);
void AddLoginCalendarCommands(CommandTable& commands);

} // namespace game
