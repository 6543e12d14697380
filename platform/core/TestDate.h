#pragma once

#include "platform/core/Time.h"

namespace platform {

/// The date at which each test starts, and at which the gallery's pictures are taken.
constexpr Time TestNoon = StartOf(std::chrono::year(2026) / 12 / 23) + std::chrono::hours(12);

/// Sets the date, which then advances with the main loop's clock. Tests can reach tomorrow, and give the same result on
/// every day. Without a value, the machine's date applies again.
void SetTestDate(std::optional<Time> now);

} // namespace platform
