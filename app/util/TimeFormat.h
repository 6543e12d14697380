#pragma once

#include "platform/core/Time.h"

#include <string>

namespace client {

using platform::TimeSpan;

/// Functions that format time spans. They treat a negative span as zero.

// --- In the player's language.

/// Formats a time span, such as "1d 5m". Lists at most `maxParts` units, and leaves out units that are zero. Days are
/// listed even if `maxParts` is 0.
std::string FormatTime(TimeSpan span, int maxParts);
/// Like FormatTime, for countdowns. Lists only consecutive units: a day and a second are "1d".
std::string FormatTimeLeft(TimeSpan span, int maxParts);
/// "05:07:09" for less than a day, otherwise days and hours in words.
std::string FormatTimeWithDays(TimeSpan span);
/// "3 hours ago", "yesterday"; after two weeks always "2 weeks ago".
std::string FormatAgo(TimeSpan span);
/// Formats how long ago `timeStamp` was, as in "3 hours ago". `timeStamp` is a Unix time in seconds.
std::string FormatAgo(std::int64_t timeStamp);

// --- Clocks.

/// Hours, minutes and seconds: "01:02:03", "123:04:05".
std::string FormatTimeDigital(TimeSpan span);
/// "02:03" for less than an hour, otherwise "01:02:03".
std::string FormatTimeDigitalExcludeZeroHours(TimeSpan span);
/// Minutes and seconds: "02:03", "75:05".
std::string FormatTimeDigitalShort(TimeSpan span);
/// Minutes and seconds for less than an hour, otherwise hours and minutes.
std::string FormatTimeDigitalTwoParts(TimeSpan span);

// --- Short English, the same in every language.

/// "3 days", "3d 5 hr", "5h 3m", "5:07", "45s". With `includeComma`, a comma follows the first part: "3d, 5 hr".
std::string FormatTimeShort(TimeSpan span, bool includeComma = false);
/// Returns a text such as "3 days, 5 hours", "5hr, 3min, 7s", "5:07" or "45.6s".
std::string FormatTimeShortLong(TimeSpan span);

} // namespace client
