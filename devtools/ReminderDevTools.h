#pragma once

#include "ui/Reminders.h"

namespace client {

/// Schedules the test notifications that the developer has requested.
void ScheduleTestNotifications(const ScheduleReminder& schedule);

} // namespace client
