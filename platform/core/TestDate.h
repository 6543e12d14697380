#pragma once

#include "platform/core/Time.h"

namespace platform {

/// Each test begins then, and each picture of the gallery.
constexpr Time TestNoon = StartOf(std::chrono::year(2026) / 12 / 23) + std::chrono::hours(12);

/// From now on the date is this one and goes on with the main loop's clock, so that tests reach tomorrow, and mean the
/// same on every day. None: it is the machine's again.
void SetTestDate(std::optional<Time> now);

} // namespace platform
