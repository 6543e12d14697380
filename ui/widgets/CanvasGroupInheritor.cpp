#include "ui/widgets/CanvasGroupInheritor.h"

#include "platform/scene/Canvas.h"

namespace client {

void CanvasGroupInheritor::Describe(platform::Description& d) {
    d.Optional<&CanvasGroupInheritor::inheritAlpha, &CanvasGroupInheritor::inheritInteractable,
               &CanvasGroupInheritor::inheritBlocksRaycasts>();
}

void CanvasGroupInheritor::OnFrame() {
    auto* own = node->Get<platform::OpacityGroup>();
    const auto* above = node->Parent() ? node->Parent()->GetUpwards<platform::OpacityGroup>() : nullptr;
    if (!own || !above) return;
    if (inheritAlpha) own->opacity = above->opacity;
    if (inheritInteractable) own->interactable = above->interactable;
    if (inheritBlocksRaycasts) own->blocksTouches = above->blocksTouches;
}

} // namespace client
