#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Node.h"

namespace client {

/// Shows the player's own picture in the node, and removes the previous one.
platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> container);

} // namespace client
