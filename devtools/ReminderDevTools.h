#pragma once

#include "ui/Reminders.h"

namespace client {

/// What the developer wants to see fire.
void ScheduleTestCopies(const ScheduleReminder& schedule);

} // namespace client
