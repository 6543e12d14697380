// Animations for opening and closing dialogs.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Fades the dialog in. `panel` grows out of the point that the player has just tapped, or around its own position if
/// there was no recent tap. If `panel` is null, the whole dialog grows, but only after a tap.
void AnimateOpening(platform::Node& dialog, platform::Node* panel);
/// The caller can destroy the dialog immediately.
void AnimateClosing(platform::Node& dialog, platform::Node* panel);

/// Ignores taps for 0.3 seconds, so that a double tap does not press a button that has only just appeared. Call it
/// after something changes on screen where the player may be tapping, and after the player has spent something. Dialogs
/// and payments call it themselves.
void IgnoreTapsBriefly();
/// Like IgnoreTapsBriefly, for a node that has changed without a tap, for example when a timer expired. Does nothing if
/// a dialog covers the node.
void IgnoreTapsOnChange(const platform::Node& changed);

} // namespace client
