#include "app/util/TimeFormat.h"

#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/LocalText.h"
#include "platform/core/Dates.h"

using namespace std::chrono;
using namespace std::chrono_literals;

namespace client {

namespace {

/// A duration, split into days, hours, minutes and seconds. Also contains the total hours and the total minutes.
struct Parts {
    explicit Parts(TimeSpan duration)
        : span(std::max(duration, TimeSpan::zero())), days(duration_cast<std::chrono::days>(span).count()),
          hours(span / 1h % 24), minutes(span / 1min % 60), seconds(span / 1s % 60), totalHours(span / 1h),
          totalMinutes(span / 1min) {}

    TimeSpan span;
    std::int64_t days, hours, minutes, seconds, totalHours, totalMinutes;
};

} // namespace

std::string FormatTime(TimeSpan span, int maxParts) {
    const Parts parts(span);
    const struct {
        std::int64_t amount;
        const char *key, *name;
    } units[] = {{parts.days, "timer_unit_days_short", "numDays"},
                 {parts.hours, "timer_unit_hours_short", "numHours"},
                 {parts.minutes, "timer_unit_minutes_short", "numMinutes"},
                 {parts.seconds, "timer_unit_seconds_short", "numSeconds"}};
    std::vector<std::string> texts;
    for (const auto& unit : units) {
        const bool hasRoom = int(texts.size()) < maxParts || &unit == units;
        if (unit.amount > 0 && hasRoom) texts.push_back(LocalText(unit.key, {{unit.name, FormatNumber(unit.amount)}}));
    }
    return fmt::format("{}", fmt::join(texts, " "));
}

std::string FormatTimeLeft(TimeSpan span, int maxParts) {
    TimeSpan roundedSpan{};
    for (const TimeSpan unit : {TimeSpan(days(1)), TimeSpan(1h), TimeSpan(1min), TimeSpan(1s)}) {
        const TimeSpan part = (span - roundedSpan) / unit * unit;
        if (part > TimeSpan::zero() && maxParts-- > 0)
            roundedSpan += part;
        else if (roundedSpan > TimeSpan::zero())
            break;
    }
    return FormatTime(roundedSpan, 4);
}

std::string FormatTimeWithDays(TimeSpan span) {
    const Parts parts(span);
    if (parts.days == 0) return fmt::format("{:02}:{:02}:{:02}", parts.hours, parts.minutes, parts.seconds);
    const auto days = std::to_string(parts.days), hours = std::to_string(parts.hours);
    return LocalText(parts.days == 1 ? "format_time_day" : "format_time_day_plural",
                     {{"days", days}, {"day", days}, {"hours", hours}, {"hour", hours}});
}

std::string FormatAgo(TimeSpan span) {
    const auto withAmount = [](const char* key, std::int64_t amount) {
        return LocalText(key, {{"amount", FormatNumber(amount)}});
    };
    const Parts parts(span);
    if (span > days(14)) return withAmount("ago_weeks", 2);
    if (span > 48h) return withAmount("ago_days", parts.days);
    if (span > 24h) return LocalText("ago_yesterday");
    if (span > 2h) return withAmount("ago_hours", parts.totalHours);
    if (span >= 1h) return LocalText("ago_hour");
    if (span >= 2min) return withAmount("ago_minutes", parts.totalMinutes);
    return LocalText("ago_recent");
}

std::string FormatAgo(std::int64_t timeStamp) { return FormatAgo(GameTime::Now() - FromUnixTime(timeStamp)); }

std::string FormatTimeDigital(TimeSpan span) {
    const Parts parts(span);
    return fmt::format("{:02}:{:02}:{:02}", parts.totalHours, parts.minutes, parts.seconds);
}

std::string FormatTimeDigitalExcludeZeroHours(TimeSpan span) {
    return span < 1h ? FormatTimeDigitalShort(span) : FormatTimeDigital(span);
}

std::string FormatTimeDigitalShort(TimeSpan span) {
    const Parts parts(span);
    return fmt::format("{:02}:{:02}", parts.totalMinutes, parts.seconds);
}

std::string FormatTimeDigitalTwoParts(TimeSpan span) {
    const Parts parts(span);
    return span < 1h ? FormatTimeDigitalShort(span) : fmt::format("{:02}:{:02}", parts.totalHours, parts.minutes);
}

std::string FormatTimeShort(TimeSpan span, bool includeComma) {
    const Parts parts(span);
    const auto* comma = includeComma ? ", " : " ";
    if (parts.days > 0) {
        const bool several = parts.days > 1;
        if (parts.hours == 0) return fmt::format("{} {}", parts.days, several ? "days" : "day");
        return fmt::format("{}d{}{}{}", parts.days, comma, parts.hours, several ? " hr" : "h");
    }
    if (parts.hours > 0) return fmt::format("{}h{}{}m", parts.hours, comma, parts.minutes);
    if (span > 1min) return fmt::format("{}:{:02}", parts.minutes, parts.seconds);
    return FormatNumber(std::llround(duration<double>(parts.span).count())) + 's';
}

std::string FormatTimeShortLong(TimeSpan span) {
    const Parts parts(span);
    if (parts.days > 0)
        return fmt::format("{} {}, {} {}", parts.days, parts.days > 1 ? "days" : "day", parts.hours,
                           parts.hours > 1 ? "hours" : "hour");
    if (parts.hours > 0)
        return fmt::format("{}{}, {}min, {}s", parts.hours, parts.hours > 1 ? "hr" : " hr", parts.minutes,
                           parts.seconds);
    if (span > 1min) return fmt::format("{}:{:02}", parts.minutes, parts.seconds);
    return FormatPlainNumber(duration<double>(parts.span).count()) + 's';
}

} // namespace client
