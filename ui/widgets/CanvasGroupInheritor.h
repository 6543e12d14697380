#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Copies the opacity and the touch settings of the nearest OpacityGroup above the node to the node's own OpacityGroup.
/// The fields select which settings are copied. For nodes that are drawn separately from their parents, but fade
/// together with them.
class CanvasGroupInheritor : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    bool inheritAlpha = false, inheritInteractable = false, inheritBlocksRaycasts = false;
};

} // namespace client
