#include "ui/widgets/AssetInstantiate.h"

#include "app/AssetManager.h"
#include "app/ServiceLocator.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Requirements.h"

namespace client {

void AssetInstantiate::ExperimentAsset::Describe(platform::Description& d) {
    d.Bind<&ExperimentAsset::experimentName, &ExperimentAsset::assetPath>();
    d.Optional<&ExperimentAsset::experimentVariant, &ExperimentAsset::variantCheckType>();
}

void AssetInstantiate::Describe(platform::Description& d) {
    d.Bind<&AssetInstantiate::assetPath>();
    // `instantiatedObject` is listed so that it is copied with the node. Otherwise, the copy would create a second
    // object.
    d.Optional<&AssetInstantiate::experimentAssets, &AssetInstantiate::instantiatedObject>();
}

const std::string& AssetInstantiate::GetAssetPath() const {
    const auto found = std::ranges::find_if(experimentAssets, [](const ExperimentAsset& entry) {
        return game::CheckValue(GetExperimentVariant(ExperimentName(entry.experimentName)), entry.variantCheckType,
                                entry.experimentVariant);
    });
    return found == experimentAssets.end() ? assetPath : found->assetPath;
}

void AssetInstantiate::OnCreated() {
    if (instantiatedObject) return;
    if (const platform::Node* original = ServiceLocator::AssetManager->LoadAsset(GetAssetPath(), {}, true))
        instantiatedObject = Copy(*original, node.Get());
}

} // namespace client
