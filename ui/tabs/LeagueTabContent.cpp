#include "ui/tabs/LeagueTabContent.h"

#include "state/experiments/ExperimentManager.h"

namespace client {

void LeagueTabContent::Describe(platform::Description& d) {
    BaseHomeTabContent::Describe(d);
    d.Bind<&LeagueTabContent::variantAssetPath>();
}

void LeagueTabContent::Init(TabButton& owner) {
    BaseHomeTabContent::Init(owner);
    if (GetExperimentVariant(ExperimentNames::LeagueUiChanges) > 0) assetPath = variantAssetPath;
}

} // namespace client
