#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Notes what happened to the player's gems in matches for stakes, for whoever looks into a complaint. The latest 200
/// entries are kept.
void AddAuditEntry(HighStakesState& state, const std::string& message);

/// Then the record forgets a match that was concluded. Whoever opens its result as late as that neither pays nor is
/// paid again.
constexpr std::chrono::days concludedStakesKept(120);

} // namespace game
