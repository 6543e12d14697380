#pragma once

#include "platform/core/Time.h"

namespace platform {

/// The date at which each test starts, and which the developers' screenshots show.
constexpr Time TestNoon = StartOf(std::chrono::year(2026) / 12 / 23) + std::chrono::hours(12);

/// Sets the current date. It then advances with the main loop's clock, so that tests can reach the next day and do not
/// depend on today's date. Without a value, the machine's date applies again.
void SetTestDate(std::optional<Time> now);

} // namespace platform
