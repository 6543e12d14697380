#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;

/// The calendar of a newcomer's first days: when it is there, and what waits in it.
class DailyLoginCalendarManager : public platform::Object {
public:
    /// Whether this player gets one is decided at his first start.
    void Init();

    /// Whether there is still a day to come.
    static bool ShouldShowLobbyCarouselItem();
    /// Whether today's day waits for him.
    static bool ShouldPopCalendar();
    /// Up to the last gift, and the last game that opens.
    static int GetNumDays();
    static int GetClaimedDays();

    /// Gives today's gift. What was in it; nothing when he has it already.
    platform::Errand<std::vector<game::Grant>> RewardDailyLogin();
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    static platform::Task<void> InitAsync();
};

void RegisterLoginCalendar(Features& features);

} // namespace client
