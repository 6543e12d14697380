#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Gives the opacity group of its node what the nearest one above has: for a subtree that is drawn elsewhere, and would
/// not fade and go dead with its parents.
class CanvasGroupInheritor : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    bool inheritAlpha = false, inheritInteractable = false, inheritBlocksRaycasts = false;
};

} // namespace client
