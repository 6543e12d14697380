#include "content/ContentDates.h"

#include "app/TimeManager.h"

namespace game {

namespace {
Time Now(DateType type) { return type == DateType_Utc ? client::GameTime::Now() : client::GameTime::NowLocal(); }
} // namespace

Date FromDateTime(Time dateTime, DateType type) {
    const auto day = platform::DayOf(dateTime);
    const std::chrono::year_month_day calendar(day);
    const std::chrono::hh_mm_ss clock(floor<std::chrono::seconds>(dateTime - platform::StartOf(day)));
    Date date;
    date.set_year(int(calendar.year()));
    date.set_month(int(unsigned(calendar.month())));
    date.set_day(int(unsigned(calendar.day())));
    date.set_hour(int(clock.hours().count()));
    date.set_minute(int(clock.minutes().count()));
    date.set_second(int(clock.seconds().count()));
    date.set_type(type);
    return date;
}

Time ToDateTime(const Date& date) {
    const auto isWithin = [](int value, int first, int last) { return value >= first && value <= last; };
    const bool isInRange = isWithin(date.year(), 1, 9999) && isWithin(date.month(), 1, 12) &&
                           isWithin(date.day(), 1, 31) && isWithin(date.hour(), 0, 23) &&
                           isWithin(date.minute(), 0, 59) && isWithin(date.second(), 0, 59);
    const auto day = std::chrono::year(date.year()) / date.month() / date.day();
    if (!isInRange || !day.ok()) throw std::out_of_range("invalid date: " + date.ShortDebugString());
    return platform::StartOf(day) + std::chrono::hours(date.hour()) + std::chrono::minutes(date.minute()) +
           std::chrono::seconds(date.second());
}

void ConvertZerosToNow(Date& date, bool year, bool month, bool day, bool hour, bool minute, bool second) {
    const Date now = FromDateTime(Now(date.type()), date.type());
    if (year && !date.year()) date.set_year(now.year());
    if (month && !date.month()) date.set_month(now.month());
    if (day && !date.day()) date.set_day(now.day());
    if (hour && !date.hour()) date.set_hour(now.hour());
    if (minute && !date.minute()) date.set_minute(now.minute());
    if (second && !date.second()) date.set_second(now.second());
}

bool IsPast(const Date& date) { return ToDateTime(date) <= Now(date.type()); }

} // namespace game
