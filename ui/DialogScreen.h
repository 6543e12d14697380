#pragma once

#include "platform/scene/Node.h"

namespace client {

/// A node over the whole canvas, for dialogs to lie on: it fits them to the screen of each device.
platform::Node& AddDialogScreen(const std::string& name, platform::Node& canvas);

} // namespace client
