#include "ui/widgets/FoldOut.h"

#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"

namespace client {

void FoldOut::Describe(platform::Description& d) { d.Event<&FoldOut::back>("back"); }

bool FoldOut::CloseIn(const platform::Node& page) {
    const auto foldOuts = page.GetAllBelow<FoldOut>();
    const auto open = std::ranges::find_if(foldOuts.rbegin(), foldOuts.rend(), &FoldOut::IsOpen);
    if (open == foldOuts.rend()) return false;
    (*open)->Close();
    return true;
}

bool FoldOut::IsOpen() const {
    const auto* group = node->Get<platform::OpacityGroup>();
    return node->IsActiveInTree() && (!group || (group->opacity > 0 && group->interactable));
}

void FoldOut::Close() { back.IsEmpty() ? node->SetActive(false) : back(); }

} // namespace client
