#pragma once

#include "platform/core/Task.h"

namespace client {

/// Creates the player's invite link if there is none yet. Shows an error and returns false if that fails.
platform::Task<bool> EnsureInviteLink();
/// Lets the player share the invite link. Returns whether the player has shared it. `source` names the caller for
/// analytics.
platform::Task<bool> InviteFriends(std::string source);

/// Returns the analytics name of a sharing method, such as e-mail. `channel` is the letter that ShareDialog uses for
/// it. Returns an empty string for 0.
std::string GetShareMethodName(char channel);

} // namespace client
