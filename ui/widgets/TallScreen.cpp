#include "ui/widgets/TallScreen.h"

#include "platform/scene/Node.h"

namespace client {

void TallScreen::Fit() {
    const platform::Node* parent = node->Parent();
    if (!parent || parent->Size() == lastRoom) return;
    lastRoom = parent->Size();
    const float scale = std::min(1.f, lastRoom.y / (minHeight + above));
    if (scale <= 0) return;
    node->SetAnchors({.5f, .5f}, {.5f, .5f});
    node->SetAnchoredPosition({0, -above * scale / 2});
    node->SetSize({std::min(lastRoom.x / scale, widest), lastRoom.y / scale - above});
    node->SetScale(scale);
}

} // namespace client
