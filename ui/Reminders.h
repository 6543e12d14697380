#pragma once

#include "platform/core/Time.h"

#include <functional>
#include <string>

namespace client {

/// Takes a notification that the device shows while the game is closed. Features that have something to remind of hand
/// theirs over when asked.
using ScheduleReminder = std::function<void(platform::Time at, std::string title, std::string body)>;

} // namespace client
