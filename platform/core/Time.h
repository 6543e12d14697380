#pragma once

#include <chrono>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include <google/protobuf/timestamp.pb.h>

namespace platform {

/// UTC in steps of 100 ns. The nanoseconds of std::chrono::system_clock would overflow outside the years 1677 to 2262.
struct UtcClock {
    using rep = std::int64_t;
    using period = std::ratio<1, 10'000'000>;
    using duration = std::chrono::duration<rep, period>;
    using time_point = std::chrono::time_point<UtcClock>;
    static constexpr bool is_steady = false;

    /// Returns the time of the device's own clock, which people can change. Rules of the game use the time of
    /// TimeManager instead.
    static time_point now() noexcept;
};

/// A point in time. The default is the beginning of the year 1.
using Time = UtcClock::time_point;
using TimeSpan = UtcClock::duration;

namespace detail {
constexpr std::chrono::sys_days firstDay{std::chrono::year(1) / 1 / 1};
}

/// Returns midnight UTC at the start of a day: `StartOf(2024y / 3 / 10)`.
constexpr Time StartOf(std::chrono::sys_days day) { return Time(day - detail::firstDay); }
/// Returns the day (in UTC) of a point in time. std::chrono converts this day to a year, month and day, or to a
/// weekday.
constexpr std::chrono::sys_days DayOf(Time time) {
    return detail::firstDay + std::chrono::floor<std::chrono::days>(time.time_since_epoch());
}

/// The start of the year 1; means "never yet".
constexpr Time EarliestTime{};
/// The last moment of the year 9999; means "never ends".
constexpr Time LatestTime = StartOf(std::chrono::year(10000) / 1 / 1) - TimeSpan(1);
constexpr Time UnixEpoch = StartOf(std::chrono::sys_days());

/// Returns a text such as "2023-11-14T22:13:20.1234567Z", without the fraction if that is zero.
std::string ToIsoText(Time time);
/// Parses a date, or a date and time with an optional fraction and an optional "Z" or offset, and converts it to UTC.
std::optional<Time> ParseIsoTime(std::string_view text);

/// Writes ToIsoText(time), for the messages of failed tests.
std::ostream& operator<<(std::ostream& stream, Time time);

} // namespace platform

namespace game {

using platform::EarliestTime;
using platform::Time;
using platform::TimeSpan;

/// Converts a timestamp, clamped to the years 1 to 9999.
Time ToTime(const google::protobuf::Timestamp& stamp);
google::protobuf::Timestamp ToTimestamp(Time time);

} // namespace game
