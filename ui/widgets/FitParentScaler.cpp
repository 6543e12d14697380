#include "ui/widgets/FitParentScaler.h"

namespace client {

void FitParentScaler::Describe(platform::Description& d) {
    d.Optional<&FitParentScaler::expand, &FitParentScaler::shrink>();
}

void FitParentScaler::OnLateFrame() {
    if (!node->Parent()) return;
    const platform::Vec2 nodeSize = node->Size(), available = node->Parent()->Size();
    if (nodeSize == ownSize && available == parentSize) return;
    ownSize = nodeSize;
    parentSize = available;
    if (nodeSize.x <= 0 || nodeSize.y <= 0) return;
    float scale = std::min(available.x / nodeSize.x, available.y / nodeSize.y);
    if ((scale > 1 && !expand) || (scale < 1 && !shrink)) scale = 1;
    node->SetScale({scale, scale, 1});
}

} // namespace client
