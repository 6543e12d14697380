#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;

/// The login calendar of a newcomer's first days: whether it is shown, and what can be claimed.
class DailyLoginCalendarManager : public platform::Object {
public:
    /// Decides at the player's first start whether there is a calendar.
    void Init();

    /// Whether there are days left to claim.
    static bool ShouldShowLobbyCarouselItem();
    /// Whether today's gift can be claimed.
    static bool ShouldPopCalendar();
    /// Returns the number of days up to the last gift or the last feature that unlocks, whichever is later.
    static int GetNumDays();
    static int GetClaimedDays();

    /// Claims today's gift and returns it; empty if it is claimed already.
    platform::DetachedTask<std::vector<game::Grant>> RewardDailyLogin();
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    static platform::Task<void> InitAsync();
};

void RegisterLoginCalendar(Features& features);

} // namespace client
