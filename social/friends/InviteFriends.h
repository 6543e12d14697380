#pragma once

#include "platform/core/Task.h"

namespace client {

/// Returns whether the player has an invite link, and creates it if necessary. Shows an error if there is none.
platform::Task<bool> HaveInviteLink();
/// Lets the player share the invite link. Returns whether that was done. The source names the caller for analytics.
platform::Task<bool> InviteFriends(std::string source);

/// Returns the analytics name of a way to share, which ShareDialog identifies by a letter; empty for 0.
std::string ShareTypeOf(char channel);

} // namespace client
