#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Logs a change of the player's gems in high-stakes matches, for support. Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// Time after which a concluded match is dropped from the record. If its result is opened later, nothing is charged or
/// paid again.
constexpr std::chrono::days concludedStakesKept(120);

} // namespace game
