#pragma once

#include "platform/core/Time.h"

#include "protocol/values.pb.h"

namespace game {

/// Calendar dates in content records and in the state of features. Some are in UTC and some in local time. These
/// functions do not convert between them: a local date becomes a Time with the same year, month, day and time of day.

/// Converts a time to a date. Drops fractions of a second.
Date FromDateTime(Time dateTime, DateType type);
/// Converts a date to a time. Throws std::out_of_range if the date is incomplete or does not exist, such as 30
/// February.
Time ToDateTime(const Date& date);

/// Replaces parts of the date that are 0 with the current year, month and so on. Only parts whose flag is set are
/// replaced. Call it on a copy of the date, since content is shared and the result becomes outdated.
void ConvertZerosToNow(Date& date, bool year, bool month = false, bool day = false, bool hour = false,
                       bool minute = false, bool second = false);

/// Compares the date with the game's clock. The current second counts as past.
bool IsPast(const Date& date);
inline bool IsFuture(const Date& date) { return !IsPast(date); }

} // namespace game
