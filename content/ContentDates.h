#pragma once

#include "platform/core/Time.h"

#include "protocol/values.pb.h"

namespace game {

/// Calendar dates of content records and of features' states, in UTC or in local time. These functions do not convert
/// between the two: a local date gives a Time with the same figures.

/// Drops fractions of a second.
Date FromDateTime(Time dateTime, DateType type);
/// Throws std::out_of_range for a date that does not exist, such as 30 February, or is incomplete.
Time ToDateTime(const Date& date);

/// Replaces zeros with the current year, month and so on, where the flag is set. Call this on a copy: content is
/// shared, and the result gets out of date.
void ConvertZerosToNow(Date& date, bool year, bool month = false, bool day = false, bool hour = false,
                       bool minute = false, bool second = false);

/// Compares with the game's clock. The current second is past.
bool IsPast(const Date& date);
inline bool IsFuture(const Date& date) { return !IsPast(date); }

} // namespace game
