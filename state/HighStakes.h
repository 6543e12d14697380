#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Adds an entry to the audit log in the player's record, which lets support explain how high-stakes matches changed
/// the player's gems. Keeps the latest 200 entries.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// After a match for gems, the player's record contains the match for at least this long, so that it is not paid twice.
/// If a match ended longer ago, the record may no longer contain it. Nothing is then charged or paid for it.
constexpr std::chrono::days concludedStakesRetention(120);

} // namespace game
