#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Notes what happened to the player's gems in matches for stakes, for whoever looks into a complaint. The latest 200
/// entries are kept.
void AddAuditEntry(HighStakesState& state, const std::string& message);

} // namespace game
