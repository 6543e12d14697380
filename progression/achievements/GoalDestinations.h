#pragma once

#include <string>

namespace client {

// The screens where players can earn points for goals. A goal's content names one of them as `clickAction`. The goal's
// row then has a button that opens it.

/// Whether the screen is available to the player now.
bool IsGoalDestinationAvailable(const std::string& key);
/// Opens the screen. `source` is for analytics.
void OpenGoalDestination(const std::string& key, const std::string& source);
/// Whether a screen with this key exists. Used to validate the content.
bool IsGoalDestination(const std::string& key);

} // namespace client
