#include "ui/AdBar.h"

#include "app/ServiceLocator.h"
#include "ui/UIManager.h"

namespace client {

using platform::Vec2;

void AdSensitiveUI::OnFrame() {
    const bool isAdVisible = ServiceLocator::UI && ServiceLocator::UI->MainAdBarVisible();
    if (isAdVisible == AdsVisible) return;
    AdsVisible = isAdVisible;
    const bool isAtTop = AdBar::Get().isAtTop;
    // The distances by which the node's lower edge (x) and upper edge (y) move, to make room for the ad banner.
    const Vec2 offsets = !isAdVisible ? Vec2{}
                         : isAtTop    ? Vec2{Resize ? 0 : -OffsetY, -OffsetY}
                                      : Vec2{OffsetY, Resize ? 0 : OffsetY};
    const Vec2 change = offsets - std::exchange(appliedOffsets, offsets);
    node->SetOffsets(node->OffsetMin() + Vec2{0, change.x}, node->OffsetMax() + Vec2{0, change.y});
}

} // namespace client
