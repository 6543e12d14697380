#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Adds an entry to the audit log in the player's record, which lets support explain how high-stakes matches changed
/// the player's gems. Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// Minimum time for which a concluded match stays in the player's record. The record prevents a second payment. If it
/// has been removed, nothing is charged or paid for a match that ended that long ago.
constexpr std::chrono::days concludedStakesRetention(120);

} // namespace game
