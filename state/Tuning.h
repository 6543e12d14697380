#pragma once

#include "state/LivePlayer.h"

namespace client {
class UniversalGameConfigurationManager;
}

namespace game {

/// Returns the tuning of the whole game; all zero if the content has none.
const GlobalTuningComponent& Tuning(const LivePlayer& player);
/// Returns the backend's tuning for players in its experiment; null for all others.
const client::UniversalGameConfigurationManager* BackendTuning(const LivePlayer& player);

} // namespace game
