#include "modes/solo/calendar/SoloMetaCalendar.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"
#include "modes/solo/SoloModeManager.h"
#include "state/PuzzleDates.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using enum SoloMetaCalendarCell::CalendarDayState;
using namespace std::chrono;

void SoloMetaCalendarCell::Describe(platform::Description& d) {
    d.Bind<&SoloMetaCalendarCell::IndexLabel, &SoloMetaCalendarCell::Stars, &SoloMetaCalendarCell::CalendarSwitch,
           &SoloMetaCalendarCell::OnCellTapped>();
    d.Optional<&SoloMetaCalendarCell::ProgressPercentLabel, &SoloMetaCalendarCell::TimePlayedLabel,
               &SoloMetaCalendarCell::Error>();
}

void SoloMetaCalendarCell::Init(int dayOfMonth, CalendarDayState state, int day, bool today) {
    dayState = state;
    dayIndex = day;
    isToday = today;
    node->SetName(fmt::format("Day_{}", day));
    SafeSetText(IndexLabel, std::to_string(dayOfMonth));
    Render(state == CurrentMonthPlayable ? SoloModeManager::GetGameStateForDay(day) : nullptr);
}

void SoloMetaCalendarCell::Render(const game::SoloBoard* board) {
    const auto& starsPerDay = GameState::Player->record.solo_game_state().meta_state().stars_earned_per_day();
    const auto bestStars = starsPerDay.find(dayIndex);
    const bool hasBestStars = dayState == CurrentMonthPlayable && bestStars != starsPerDay.end();
    const int stars = hasBestStars ? bestStars->second : board ? board->stars_earned() : 0;
    for (size_t i = 0; i < Stars.size(); ++i) SafeSetActive(Stars[i], int(i) < stars);

    const bool isBegun = board && !board->is_complete();
    const bool isFull = isBegun && board->cells_filled() == board->num_fillable_cells();
    SafeSetActive(ProgressPercentLabel, isBegun && !isFull);
    SafeSetActive(Error, isFull);
    if (isBegun)
        SafeSetText(ProgressPercentLabel,
                    fmt::format("{}%", 100 * board->cells_filled() / std::max(1, board->num_fillable_cells())));
    SafeSetActive(TimePlayedLabel, board && board->is_complete());
    if (board) SafeSetText(TimePlayedLabel, FormatTimeDigitalTwoParts(milliseconds(board->time_played_ms())));

    const bool isPerfect = board && board->is_complete() && board->stars_earned() == 3;
    CalendarSwitch->SetState(dayState != CurrentMonthPlayable ? "inactive"
                             : isPerfect                      ? "3starred"
                             : board                          ? "playedNo3Starred"
                             : isToday                        ? "todayNotStarted"
                                                              : "pastNotStarted");
}

platform::Task<void> SoloMetaCalendarCell::Open() {
    if (dayState != CurrentMonthPlayable) co_return;
    const auto* board = SoloModeManager::GetGameStateForDay(dayIndex);
    const bool isBegun = board && !board->is_complete();
    if (isBegun || (!board && isToday))
        co_await ServiceLocator::SoloModeManager->Begin(dayIndex, true);
    else if (SoloGameMetaReplayDialog::CanOffer(dayIndex))
        co_await SoloGameMetaReplayDialog::Display(dayIndex);
}

void SoloMetaCalendar::Describe(platform::Description& d) {
    d.Bind<&SoloMetaCalendar::MonthLabel, &SoloMetaCalendar::Weekdays, &SoloMetaCalendar::Weeks,
           &SoloMetaCalendar::Days>();
}

void SoloMetaCalendar::Render() {
    const auto now = GameTime::NowLocal();
    const year_month_day today(platform::DayOf(now));
    const auto firstOfMonth = sys_days(today.year() / today.month() / 1);
    const int leadingDays = int(weekday(firstOfMonth).c_encoding());
    const int daysInMonth = game::DaysInMonth(int(today.year()), int(unsigned(today.month())));
    const int previousMonthLength = int(unsigned(year_month_day(firstOfMonth - days(1)).day()));
    SafeSetText(MonthLabel,
                fmt::format("{} {}", FormatMonthName(now, ServiceLocator::Preferences->Locale()), int(today.year())));

    const int firstDayIndex = game::DayNumberOf(platform::StartOf(firstOfMonth)),
              todaysDayOfMonth = int(unsigned(today.day()));
    for (int i = 0; i < int(Weekdays.size()); ++i)
        SafeSetText(Weekdays[i], FormatShortWeekday(platform::StartOf(firstOfMonth + days(i - leadingDays))));
    const int rows = (leadingDays + daysInMonth + 6) / 7;
    for (int i = 0; i < int(Weeks.size()); ++i) SafeSetActive(Weeks[i], i < rows);
    for (int i = 0; i < int(Days.size()); ++i) {
        const int day = i - leadingDays + 1;
        if (day < 1)
            Days[i]->Init(previousMonthLength + day, DifferentMonth, -1, false);
        else if (day > daysInMonth)
            Days[i]->Init(day - daysInMonth, DifferentMonth, -1, false);
        else
            Days[i]->Init(day, day > todaysDayOfMonth ? CurrentMonthFuture : CurrentMonthPlayable,
                          firstDayIndex + day - 1, day == todaysDayOfMonth);
    }
}

} // namespace client
