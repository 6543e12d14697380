#pragma once

#include "platform/scene/Node.h"

namespace platform {

/// Whether Destroy() was called for this node. The node is deleted before the next frame is drawn.
bool IsMarkedForDestruction(const Node& node);

} // namespace platform
