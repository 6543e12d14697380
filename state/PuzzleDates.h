#pragma once

#include "platform/core/Time.h"

namespace game {

class Player;

// When the player's day turns, by his own clock and not at midnight UTC.

/// The day by the device's calendar, counted from 1 January 2022.
int LocalDayNumber(Time now);

/// When the player's clock next shows this hour; an hour that has begun counts.
Time NextLocalHour(const Player& player, int hour, Time now);
/// The daily puzzle changes at eight in the morning.
Time NextPuzzleDate(const Player& player, Time now);
Time CurrPuzzleDate(const Player& player, Time now);

} // namespace game
