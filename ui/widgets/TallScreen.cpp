#include "ui/widgets/TallScreen.h"

#include "platform/scene/Node.h"

namespace client {

void TallScreen::Fit() {
    const platform::Node* parent = node->Parent();
    if (!parent || parent->Size() == lastParentSize) return;
    lastParentSize = parent->Size();
    const float scale = std::min(1.f, lastParentSize.y / (minHeight + topMargin));
    if (scale <= 0) return;
    node->SetAnchors({.5f, .5f}, {.5f, .5f});
    node->SetAnchoredPosition({0, -topMargin * scale / 2});
    node->SetSize({std::min(lastParentSize.x / scale, maxWidth), lastParentSize.y / scale - topMargin});
    node->SetScale(scale);
}

} // namespace client
