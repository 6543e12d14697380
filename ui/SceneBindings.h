#pragma once

#include "platform/scene/Description.h"

namespace client {

/// The fixed canvases of the program, lowest first. On the root of the layout "Main".
class SceneBindings : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&SceneBindings::BackgroundCanvas, &SceneBindings::SceneCanvas, &SceneBindings::HUDCanvas,
               &SceneBindings::FeatureBarCanvas, &SceneBindings::DialogCanvas, &SceneBindings::AdBarCanvas,
               &SceneBindings::BootCanvas, &SceneBindings::SystemCanvas>();
    }

    platform::Ref<platform::Node> BackgroundCanvas, SceneCanvas, HUDCanvas, FeatureBarCanvas, DialogCanvas, AdBarCanvas,
        BootCanvas, SystemCanvas;
};

} // namespace client
