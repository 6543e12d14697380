#pragma once

#include "state/LivePlayer.h"

namespace client {
class UniversalGameConfigurationManager;
}

namespace game {

/// Returns the settings that apply to the whole game. All values are 0 if the content has none.
const GlobalTuningComponent& Tuning(const LivePlayer& player);
/// Returns the settings that the service sends for the players of one experiment; null for all other players.
const client::UniversalGameConfigurationManager* BackendTuning(const LivePlayer& player);

} // namespace game
