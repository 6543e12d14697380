#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Node.h"

namespace client {

/// Shows the current player's picture inside this node. Replaces the previous picture.
platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> container);

} // namespace client
