// Animations for opening and closing dialogs.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Animates the dialog out of the point that the player has just tapped. Without a tap it pops up in place.
void AnimateOpening(platform::Node& dialog, platform::Node* panel);
/// Animates a picture of the dialog back to where it came from. The dialog itself is already closed.
void AnimateClosing(platform::Node& dialog, platform::Node* panel);

/// Ignores taps for a moment. Call it after changing what lies under the finger and after spending something, so that a
/// double tap does not press something the player has not seen yet. Dialogs and payments call it themselves.
void IgnoreTapsBriefly();
/// Like IgnoreTapsBriefly, for a node that has changed by itself. Does nothing if a dialog covers the node.
void IgnoreTapsOnChange(const platform::Node& changed);

} // namespace client
