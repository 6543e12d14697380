#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Fills itself with a copy of a layout. Experiments may try another one.
class AssetInstantiate : public platform::Component {
public:
    struct ExperimentAsset {
        std::string experimentName, assetPath;
        int experimentVariant = 0;
        game::RequirementCheckType variantCheckType = game::EqualTo; ///< the player's variant against this one
        static void Describe(platform::Description& d);
    };

    static void Describe(platform::Description& d);
    /// The path of the first experiment whose check passes, else the usual one.
    const std::string& GetAssetPath() const;

    platform::Ref<platform::Node> instantiatedObject;

private:
    void OnCreated() override;

    std::string assetPath;
    std::vector<ExperimentAsset> experimentAssets;
};

} // namespace client
