#pragma once

#include "platform/scene/Node.h"

namespace platform {

/// Whether Destroy was called for this node itself, which still exists until the scene is drawn the next time.
bool IsMarkedForDestruction(const Node& node);

} // namespace platform
