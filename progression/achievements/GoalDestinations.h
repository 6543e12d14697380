#pragma once

#include <string>

namespace client {

// The places where goals are earned. The content names one as `clickAction`, and the goal's row has a button for it.

/// Whether the place is available now.
bool IsGoalDestinationAvailable(const std::string& key);
/// Opens the place. `source` is for analytics.
void OpenGoalDestination(const std::string& key, const std::string& source);
/// Whether the key exists. The content may use no other.
bool IsGoalDestination(const std::string& key);

} // namespace client
