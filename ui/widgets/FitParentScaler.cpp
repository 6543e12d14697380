#include "ui/widgets/FitParentScaler.h"

namespace client {

void FitParentScaler::Describe(platform::Description& d) {
    d.Optional<&FitParentScaler::expand, &FitParentScaler::shrink>();
}

void FitParentScaler::OnLateFrame() {
    if (!node->Parent()) return;
    const platform::Vec2 own = node->Size(), room = node->Parent()->Size();
    if (own == ownSize && room == parentSize) return;
    ownSize = own;
    parentSize = room;
    if (own.x <= 0 || own.y <= 0) return;
    float scale = std::min(room.x / own.x, room.y / own.y);
    if ((scale > 1 && !expand) || (scale < 1 && !shrink)) scale = 1;
    node->SetScale({scale, scale, 1});
}

} // namespace client
