// How dialogs come and go.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Out of the place that the player has just tapped. What comes by itself pops up where it stands.
void ShowArrival(platform::Node& dialog, platform::Node* panel);
/// Back to where it came from, while the dialog itself is gone already.
void ShowDeparture(platform::Node& dialog, platform::Node* panel);

/// No tap counts for a moment. After whatever changes what lies under the finger or has cost something, the second of
/// a double tap would press what the player has not seen yet. Dialogs and payments see to it themselves.
void LetTouchesRest();
/// The same when this has changed by itself: where a dialog lies over it, taps are not meant for it.
void LetTouchesRestOn(const platform::Node& changed);

} // namespace client
