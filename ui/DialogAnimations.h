// Animations for opening and closing dialogs.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// Fades in an opening dialog and enlarges its `panel`. If the player has just tapped, the panel grows out of that
/// point; without a panel, the whole dialog does.
void AnimateOpening(platform::Node& dialog, platform::Node* panel);
/// Fades out the closing dialog, and shrinks its `panel` towards the point from which it has grown. Only a picture of
/// the dialog is animated, so the caller can destroy the dialog immediately.
void AnimateClosing(platform::Node& dialog, platform::Node* panel);

/// Ignores taps for 0.3 seconds, so that a double tap does not press a button that has only just appeared.
void IgnoreTapsBriefly();
/// Like IgnoreTapsBriefly, for a node that has changed without a tap, for example when a timer expired. Does nothing if
/// the node is hidden or a dialog covers it.
void IgnoreTapsOnChange(const platform::Node& changed);

} // namespace client
