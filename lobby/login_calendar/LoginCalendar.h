#pragma once

#include "state/Commands.h"

namespace game {

// The login calendar for newcomers. On each new local day the player can claim the next day of the calendar: a gift,
// and perhaps a new feature. Days of absence are not lost, because the calendar continues where it was.

/// Whether the player has a calendar. This is decided once, for new players.
bool HasLoginCalendar(const Player& player);
/// Whether the next day can be claimed. The end of the calendar is checked by the client, because features may unlock
/// after the last gift.
bool IsNextCalendarDayDue(const Player& player, Time now);
/// Returns the gifts of a day, from 0; null if the day has none.
const DailyLoginCalendarReward* FindCalendarReward(const LivePlayer& player, int day);

/// Starts the calendar, or records that this player has none.
PlayerCommand CreateStartLoginCalendarCommand(bool isEligible);
/// Claims the next day if it is due, and returns its gifts.
PlayerCommand CreateClaimCalendarDayCommand(bool grantRewards = true);
void AddLoginCalendarCommands(CommandTable& commands);

} // namespace game
