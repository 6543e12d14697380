#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Adds a parent node for dialogs that covers the canvas and scales the dialogs to the device's screen.
platform::Node& AddDialogScreen(const std::string& name, platform::Node& canvas);

} // namespace client
