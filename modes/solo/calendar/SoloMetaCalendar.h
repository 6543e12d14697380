#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One day of the calendar.
class SoloMetaCalendarCell : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class CalendarDayState { DifferentMonth, CurrentMonthPlayable, CurrentMonthFuture };
    /// Shows a day with the result of its board. `dayOfMonth` is the displayed number, and `dayIndex` the number under
    /// which the board is stored.
    void Init(int dayOfMonth, CalendarDayState state, int dayIndex, bool isToday);

private:
    void Render(const game::SoloBoard* board);
    void OnCellTapped() { WrapErrors(Open()); }
    platform::Task<void> Open();

    std::vector<platform::Ref<platform::Text>> IndexLabel;
    std::vector<platform::Ref<platform::Node>> Stars;
    std::vector<platform::Ref<platform::Text>> TimePlayedLabel;
    platform::Ref<platform::Text> ProgressPercentLabel;
    platform::Ref<platform::Node> Error; // visible if the board is full but has mistakes
    /// States: "inactive", "todayNotStarted", "pastNotStarted", "playedNo3Starred", "3starred"
    platform::Ref<StateSwitch> CalendarSwitch;

    CalendarDayState dayState{};
    int dayIndex = -1;
    bool isToday = false;
};

/// The calendar of the current month, with the result of each day. Weeks begin on Sunday.
class SoloMetaCalendar : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render();

private:
    platform::Ref<platform::Text> MonthLabel;
    std::vector<platform::Ref<platform::Text>> Weekdays;
    std::vector<platform::Ref<platform::Node>> Weeks;
    std::vector<platform::Ref<SoloMetaCalendarCell>> Days;
};

} // namespace client
