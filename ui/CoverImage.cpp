#include "ui/CoverImage.h"

namespace client {

void CoverImage::Fit() {
    const platform::Vec2 nodeSize = node->Size();
    if (!texture || nodeSize.x <= 0 || nodeSize.y <= 0) return;
    const platform::Vec2 size = texture->Size();
    const float scale = std::max(nodeSize.x / size.x, nodeSize.y / size.y);
    partSize = {nodeSize.x / (size.x * scale), nodeSize.y / (size.y * scale)};
    partPosition = (platform::Vec2{1, 1} - partSize) / 2;
    if (alignsToBottom) partPosition.y = 0;
}

} // namespace client
