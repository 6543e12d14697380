// Animations for opening and closing dialogs.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Animates the dialog so that it grows out of the point that the player has just tapped. Without a recent tap, it
/// grows at its final position.
void AnimateOpening(platform::Node& dialog, platform::Node* panel);
/// Animates a picture of the dialog back to the point that it grew out of. The dialog itself is already closed.
void AnimateClosing(platform::Node& dialog, platform::Node* panel);

/// Ignores taps for a moment, so that a double tap does not press a button that has only just appeared. Call it after
/// something changes on screen where the player may be tapping, and after the player has spent something. Dialogs and
/// payments call it themselves.
void IgnoreTapsBriefly();
/// Like IgnoreTapsBriefly, for a node that has changed without a tap, for example when a timer expired. Does nothing if
/// a dialog covers the node.
void IgnoreTapsOnChange(const platform::Node& changed);

} // namespace client
