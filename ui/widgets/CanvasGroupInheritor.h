#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Copies the opacity and the touch settings of the nearest parent with an opacity group to its own node. The fields
/// select what is copied. For nodes that are drawn separately, and so would not fade together with their parents.
class CanvasGroupInheritor : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    bool inheritAlpha = false, inheritInteractable = false, inheritBlocksRaycasts = false;
};

} // namespace client
