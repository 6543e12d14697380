#pragma once

#include "platform/scene/Description.h"

namespace client {

/// The program's permanent canvases, from the lowest to the highest. This component is on the root of the layout
/// "Main".
class SceneBindings : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&SceneBindings::BackgroundCanvas, &SceneBindings::BlurOverlay, &SceneBindings::SceneCanvas,
               &SceneBindings::HUDCanvas, &SceneBindings::FeatureBarCanvas, &SceneBindings::DialogCanvas,
               &SceneBindings::AdBarCanvas, &SceneBindings::BootCanvas, &SceneBindings::SystemCanvas>();
        d.Optional<&SceneBindings::TutorialCanvas, &SceneBindings::HighlightStage,
                   &SceneBindings::TutorialClickCatch>();
    }

    platform::Ref<platform::Node> BackgroundCanvas, SceneCanvas, HUDCanvas, FeatureBarCanvas, DialogCanvas, AdBarCanvas,
        BootCanvas, SystemCanvas;
    /// Blurs all canvases below it. UIManager::BlurAll moves it above the dialogs.
    platform::Ref<platform::Node> BlurOverlay;
    /// These are above the dialogs: the tutorial, the widgets that it highlights, and the node that blocks touches on
    /// everything else.
    platform::Ref<platform::Node> TutorialCanvas, HighlightStage, TutorialClickCatch;
};

} // namespace client
