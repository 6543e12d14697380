#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Logs a change of the player's gems in high-stakes matches in the player's record, so that support can explain it.
/// Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// How long a concluded match stays in the player's record. If the player opens the result of a match that has been
/// removed, nothing is charged or paid a second time.
constexpr std::chrono::days concludedStakesRetention(120);

} // namespace game
