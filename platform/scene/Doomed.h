#pragma once

#include "platform/scene/Node.h"

namespace platform {

/// Whether Destroy was called for this very node, so that it goes at the end of the frame.
bool IsDoomed(const Node& node);

} // namespace platform
