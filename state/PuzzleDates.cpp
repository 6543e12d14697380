#include "state/PuzzleDates.h"

#include "platform/core/Dates.h"

namespace game {

using std::chrono::days;
using std::chrono::hours;
using std::chrono::seconds;

namespace {
constexpr hours puzzleHour(8);
}

int LocalDayNumber(Time now) { return DayNumberOf(ToLocalTime(now)); }
int DayNumberOf(Time local) {
    constexpr Time firstDay = platform::StartOf(std::chrono::sys_days(std::chrono::year(2022) / 1 / 1));
    return int(std::chrono::duration_cast<days>(local - firstDay).count());
}

Time NextLocalMidnight(Time now, int daysMore) {
    return FromLocalTime(GetStartOfDay(ToLocalTime(now)) + days(1 + daysMore));
}

Time StreakTime(const Player& player, const std::string& streak, Time now) {
    const auto streakOffset = player.streak_utc_offsets().find(streak);
    const Time localNow = ToLocalTime(now);
    return streakOffset == player.streak_utc_offsets().end() ? localNow
                                                             : std::min(localNow, now + seconds(streakOffset->second));
}
void RecordStreakDay(Player& player, const std::string& streak, Time now) {
    (*player.mutable_streak_utc_offsets())[streak] = int(platform::UtcOffset(now).count());
}

Time NextLocalHour(const Player& player, int hour, Time now) {
    const seconds offset(player.utc_offset_seconds());
    const Time local = now + offset, today = GetStartOfDay(local);
    const bool isOver = local >= today + hours(hour + 1);
    return today + hours(hour) + days(isOver ? 1 : 0) - offset;
}

Time NextPuzzleDate(const Player& player, Time now) {
    const seconds offset(player.utc_offset_seconds());
    const Time local = now + offset, today = GetStartOfDay(local);
    return today + puzzleHour + days(local >= today + puzzleHour ? 1 : 0) - offset;
}
Time CurrPuzzleDate(const Player& player, Time now) { return NextPuzzleDate(player, now) - days(1); }

} // namespace game
