#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Adds an entry to the audit log in the player's record, which lets support explain how high-stakes matches changed
/// the player's gems. Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// Minimum time for which a concluded match for gems stays in the player's record, to prevent a second payment. Matches
/// that ended longer ago may be missing in the record, so nothing is charged or paid for them.
constexpr std::chrono::days concludedStakesRetention(120);

} // namespace game
