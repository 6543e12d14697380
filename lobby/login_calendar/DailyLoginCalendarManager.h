#pragma once

#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;

/// Decides when new players see the login calendar, and claims its gifts.
class DailyLoginCalendarManager : public platform::Object {
public:
    /// Prepares the calendar at each start of the game. The first time, records whether the player is new, because only
    /// new players get a calendar. If the calendar only unlocks features and has no gifts, unlocks those of today.
    void Init();

    /// Whether the home screen shows the calendar's card. True for players whose calendar has gifts, until all days are
    /// claimed.
    static bool ShouldShowLobbyCarouselItem();
    /// Whether the player can claim today's gift now.
    static bool ShouldPopCalendar();
    /// Returns the number of days in the calendar. The last day is the last one with a gift or a feature to unlock.
    static int GetNumDays();
    static int GetClaimedDays();

    /// Claims today's gift and returns it. Returns an empty list if there is no gift to claim.
    platform::DetachedTask<std::vector<game::Grant>> RewardDailyLogin();
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    static platform::Task<void> InitAsync();
};

void RegisterLoginCalendar(Features& features);

} // namespace client
