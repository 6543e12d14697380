#pragma once

#include "ui/Reminders.h"

namespace client {

/// Schedules the notifications that the developer wants to test.
void ScheduleTestNotifications(const ScheduleReminder& schedule);

} // namespace client
