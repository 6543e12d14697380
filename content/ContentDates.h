#pragma once

#include "platform/core/Time.h"

#include "protocol/values.pb.h"

namespace game {

/// None of these functions converts between UTC and local time. The `type` of a date tells which of the two it uses.

/// Converts a time to a date. Drops fractions of a second.
Date FromDateTime(Time dateTime, DateType type);
/// Converts a date to a time. Throws std::out_of_range if the date is incomplete or does not exist, such as 30
/// February.
Time ToDateTime(const Date& date);

/// Replaces the chosen fields of `date` that are 0 with those of the current time. Pass a copy, since content is
/// shared.
void ConvertZerosToNow(Date& date, bool year, bool month = false, bool day = false, bool hour = false,
                       bool minute = false, bool second = false);

/// Whether the game's clock has reached the date.
bool IsPast(const Date& date);
inline bool IsFuture(const Date& date) { return !IsPast(date); }

} // namespace game
