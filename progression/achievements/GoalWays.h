#pragma once

#include <string>

namespace client {

// Where a goal is earned. Its content names the way (`clickAction`), which its row offers as a button.

/// Whether there is something to do at its end now.
bool HasGoalWay(const std::string& key);
/// The source goes to analytics.
void GoGoalWay(const std::string& key, const std::string& source);
/// Whether anybody knows that key: content may not name any other.
bool IsGoalWay(const std::string& key);

} // namespace client
