#include "ui/widgets/ListHead.h"

#include "platform/widgets/RecyclingList.h"
#include "ui/DialogPassage.h"

namespace client {

void ListHead::OnLateFrame() {
    auto* list = node->GetUpwards<platform::RecyclingList>();
    if (!list) return;
    const float room = node->Size().y;
    if (room == list->paddingBefore) return;
    const float position = list->ScrollPosition();
    list->paddingBefore = room;
    list->ReloadData();
    list->SetScrollPosition(position);
    IgnoreTapsOnChange(*node); // all rows have moved
}

} // namespace client
