#pragma once

#include "state/LivePlayer.h"

namespace client {
class UniversalGameConfigurationManager;
}

namespace game {

/// The numbers that concern the whole game. Content without them reads as all zero.
const GlobalTuningComponent& Tuning(const LivePlayer& player);
/// Numbers that the backend sets for players of a chosen group; null for everybody else.
const client::UniversalGameConfigurationManager* BackendTuning(const LivePlayer& player);

} // namespace game
