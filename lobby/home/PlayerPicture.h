#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Node.h"

namespace client {

/// Puts the player's own picture into the node, in place of what is there.
platform::Task<void> ShowMyPicture(platform::Ref<platform::Node> place);

} // namespace client
