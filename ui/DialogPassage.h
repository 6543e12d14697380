// How dialogs come and go.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Out of the place that the player has just tapped. What comes by itself pops up where it stands.
void ShowArrival(platform::Node& dialog, platform::Node* panel);
/// Back to where it came from, while the dialog itself is gone already.
void ShowDeparture(platform::Node& dialog, platform::Node* panel);

} // namespace client
