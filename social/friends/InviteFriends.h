#pragma once

#include "platform/core/Task.h"

namespace client {

/// Creates the player's invite link if necessary. Shows an error and returns false if there is none.
platform::Task<bool> EnsureInviteLink();
/// Lets the player share the invite link. Returns whether that was done. The source names the caller for analytics.
platform::Task<bool> InviteFriends(std::string source);

/// Returns the analytics name of a way to share, which ShareDialog identifies by a letter; empty for 0.
std::string ShareTypeOf(char channel);

} // namespace client
