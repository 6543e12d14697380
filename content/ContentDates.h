#pragma once

#include "platform/core/Time.h"

#include "protocol/values.pb.h"

namespace game {

/// Calendar dates of content records and of features' states, in UTC or as the clock on the device's wall shows it.
/// Times below are written the same way: a local date gives the Time that reads the same.

/// The fraction of a second is dropped.
Date FromDateTime(Time dateTime, DateType type);
/// Throws std::out_of_range for a day that does not exist, such as 30 February, and where a part is still missing.
Time ToDateTime(const Date& date);

/// Fills in the present year, month and so on where the flag is set and the date has none. Content is shared, so its
/// readers complete a copy, which also keeps it from getting old.
void ConvertZerosToNow(Date& date, bool year, bool month = false, bool day = false, bool hour = false,
                       bool minute = false, bool second = false);

/// By the game's clock; the present second is past.
bool IsPast(const Date& date);
inline bool IsFuture(const Date& date) { return !IsPast(date); }

} // namespace game
