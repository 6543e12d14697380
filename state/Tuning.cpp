#include "state/Tuning.h"

#include "content/KnownETs.h"

namespace game {

const GlobalTuningComponent& Tuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<GlobalTuningComponent>(player, KnownETs::GlobalTuningEtid);
    return tuning ? *tuning : GlobalTuningComponent::default_instance();
}

} // namespace game
