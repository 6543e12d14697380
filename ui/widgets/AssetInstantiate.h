#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Creates a copy of a layout below its node. Experiments can replace the layout.
class AssetInstantiate : public platform::Component {
public:
    struct ExperimentAsset {
        std::string experimentName, assetPath;
        int experimentVariant = 0;
        game::RequirementCheckType variantCheckType = game::EqualTo; ///< how the variants are compared
        static void Describe(platform::Description& d);
    };

    static void Describe(platform::Description& d);
    /// Returns the path of the first experiment whose check passes, else the default path.
    const std::string& GetAssetPath() const;

    platform::Ref<platform::Node> instantiatedObject;

private:
    void OnCreated() override;

    std::string assetPath;
    std::vector<ExperimentAsset> experimentAssets;
};

} // namespace client
