#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Creates the nodes of another layout below its own node. Experiments can replace that layout.
class AssetInstantiate : public platform::Component {
public:
    struct ExperimentAsset {
        std::string experimentName, assetPath;
        int experimentVariant = 0;
        /// How the player's variant is compared with `experimentVariant`.
        game::RequirementCheckType variantCheckType = game::EqualTo;
        static void Describe(platform::Description& d);
    };

    static void Describe(platform::Description& d);
    /// Returns the path of the layout. If an entry in `experimentAssets` matches the player's variant, returns the path
    /// of the first such entry, otherwise the default path.
    const std::string& GetAssetPath() const;

    platform::Ref<platform::Node> instantiatedObject;

private:
    void OnCreated() override;

    std::string assetPath;
    std::vector<ExperimentAsset> experimentAssets;
};

} // namespace client
