#include "ui/widgets/CanvasGroupInheritor.h"

#include "platform/scene/Canvas.h"

namespace client {

void CanvasGroupInheritor::Describe(platform::Description& d) {
    d.Optional<&CanvasGroupInheritor::inheritAlpha, &CanvasGroupInheritor::inheritInteractable,
               &CanvasGroupInheritor::inheritBlocksRaycasts>();
}

void CanvasGroupInheritor::OnFrame() {
    auto* ownGroup = node->Get<platform::OpacityGroup>();
    const auto* parentGroup = node->Parent() ? node->Parent()->GetUpwards<platform::OpacityGroup>() : nullptr;
    if (!ownGroup || !parentGroup) return;
    if (inheritAlpha) ownGroup->opacity = parentGroup->opacity;
    if (inheritInteractable) ownGroup->interactable = parentGroup->interactable;
    if (inheritBlocksRaycasts) ownGroup->blocksTouches = parentGroup->blocksTouches;
}

} // namespace client
