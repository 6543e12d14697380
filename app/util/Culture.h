#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Time.h"

namespace client {

/// Functions that format numbers, dates and times for the game's language and the device's region.

/// "1,234" in English: thousands separated, no decimals.
std::string FormatNumber(std::int64_t number);
/// "1234.5" in English, "1234,5" in German: up to 15 digits, without thousands separators.
std::string FormatPlainNumber(double number);
/// "×1.5" in English, "×1,5" in German.
std::string FormatFactor(double factor);
/// "3/9/2026" in the USA, "9.3.2026" in Germany.
std::string FormatShortDate(platform::Time date);
/// "2:05 PM" in the USA, "14:05" in Germany.
std::string FormatShortTime(platform::Time time);
/// "2:05:33 PM" in the USA, "14:05:33" in Germany.
std::string FormatLongTime(platform::Time time);
/// "December 23" in English, "23 декабря" in Russian. `language` is a code such as "en-US".
std::string FormatMonthAndDay(platform::Time date, const std::string& language);
std::string FormatMonthName(platform::Time date, const std::string& language);
/// Returns the weekday in this language, such as "Tuesday" or "вторник".
std::string FormatWeekday(platform::Time date, const std::string& language);
std::string FormatShortWeekday(platform::Time date); // such as "Sun", in the game's language
std::string FirstCharToUpper(std::string_view text);
std::string ToUpper(std::string_view text);
/// Parses a date, or a date and time, in the region's format.
std::optional<platform::Time> ParseLocalDate(std::string_view text);

} // namespace client
