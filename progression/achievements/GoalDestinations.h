#pragma once

#include <string>

namespace client {

// The screens where players can earn points for goals. If a goal's content names one of them as `clickAction`, the
// goal's row has a button that opens this screen.

/// Whether the screen is available to the player now.
bool IsGoalDestinationAvailable(const std::string& key);
/// Opens the screen. `source` is for analytics.
void OpenGoalDestination(const std::string& key, const std::string& source);
/// Whether a screen with this key exists. Used to validate the content.
bool IsGoalDestination(const std::string& key);

} // namespace client
