#include "state/StarterBundle.h"

#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"

namespace game {

int GetStarterBundleIapEtid(const LivePlayer& player) {
    if (client::Feature::IsUnlocked(KnownETs::FeatureStarterBundle02)) return KnownETs::IapStarterBundle05;
    switch (GetExperimentVariant(player, ExperimentNames::StarterBundles)) {
    case 1: return KnownETs::IapBuildYourBundle;
    case 2: return KnownETs::IapStarterBundle02;
    case 4: return KnownETs::IapStarterBundle04;
    default: return KnownETs::IapStarterBundleControl;
    }
}

int GetStarterBundleDiscountAmount(const LivePlayer& player) {
    const int variant = GetExperimentVariant(player, ExperimentNames::StarterBundlePricing01);
    return variant >= 1 && variant <= 3 ? 75 : 55;
}

} // namespace game
