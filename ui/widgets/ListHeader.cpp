#include "ui/widgets/ListHeader.h"

#include "platform/widgets/RecyclingList.h"
#include "ui/DialogAnimations.h"

namespace client {

void ListHeader::OnLateFrame() {
    auto* list = node->GetUpwards<platform::RecyclingList>();
    if (!list) return;
    const float height = node->Size().y;
    if (height == list->paddingBefore) return;
    const float position = list->ScrollPosition();
    list->paddingBefore = height;
    list->ReloadData();
    list->SetScrollPosition(position);
    IgnoreTapsOnChange(*node); // all rows have moved, so a tap could hit the wrong one
}

} // namespace client
