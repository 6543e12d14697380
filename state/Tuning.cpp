#include "state/Tuning.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/UniversalGameConfiguration.h"

namespace game {

const GlobalTuningComponent& Tuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<GlobalTuningComponent>(player, KnownETs::GlobalTuningEtid);
    return tuning ? *tuning : GlobalTuningComponent::default_instance();
}

const client::UniversalGameConfigurationManager* BackendTuning(const LivePlayer& player) {
    const auto& configuration = client::ServiceLocator::UniversalGameConfiguration;
    const int variant = GetExperimentVariant(player, ExperimentNames::UniversalGameConfiguration);
    return configuration && configuration->IsEnabledForVariant(variant) ? configuration.get() : nullptr;
}

} // namespace game
