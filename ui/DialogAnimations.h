// Animations for opening and closing dialogs.
#pragma once

#include "platform/scene/Node.h"

namespace client {

/// `panel` grows out of the point that the player has just tapped.
void AnimateOpening(platform::Node& dialog, platform::Node* panel);
/// The caller can destroy the dialog immediately.
void AnimateClosing(platform::Node& dialog, platform::Node* panel);

/// Ignores taps for 0.3 seconds, so that a double tap does not press a button that has only just appeared.
void IgnoreTapsBriefly();
/// Like IgnoreTapsBriefly, for a node that has changed without a tap.
void IgnoreTapsOnChange(const platform::Node& changed);

} // namespace client
