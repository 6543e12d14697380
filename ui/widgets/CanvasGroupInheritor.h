#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Copies the values of the nearest opacity group above to that of its node. For a subtree that is drawn elsewhere, and
/// so would not fade with its parents.
class CanvasGroupInheritor : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    bool inheritAlpha = false, inheritInteractable = false, inheritBlocksRaycasts = false;
};

} // namespace client
