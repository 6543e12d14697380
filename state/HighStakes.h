#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Adds an entry to the audit log in the player's record, which lets support explain how high-stakes matches changed
/// the player's gems. Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// The player's record keeps a match for gems for at least this time after its end, so that the match is not paid
/// twice. Matches that ended longer ago are neither charged nor paid.
constexpr std::chrono::days concludedStakesRetention(120);

} // namespace game
