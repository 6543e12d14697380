#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Makes a node fade together with its parents although it is drawn separately. For this, copies the opacity and the
/// touch settings of the nearest OpacityGroup above the node to the node's own. The fields select which of them are
/// copied.
class CanvasGroupInheritor : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    bool inheritAlpha = false, inheritInteractable = false, inheritBlocksRaycasts = false;
};

} // namespace client
