#pragma once

#include "platform/core/Task.h"

namespace client {

/// Whether there is a link that leads others to the player; he is told when there is none.
platform::Task<bool> HaveInviteLink();
/// Lets the player ask somebody to play, in the way that he prefers: whether he did. The source says what led here, for
/// analytics.
platform::Task<bool> InviteFriends(std::string source);

/// What analytics calls the way of an invitation: its letter, 0 for none.
std::string ShareTypeOf(char way);

} // namespace client
