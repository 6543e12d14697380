#pragma once

#include "platform/core/Task.h"

namespace client {

/// Creates the player's invite link if there is none yet, or a new one if it expires within a day. Shows an error and
/// returns false if there is still no valid link.
platform::Task<bool> EnsureInviteLink();
/// Opens the dialog for sharing the invite link. Returns whether the player has chosen a way to share it. `source`
/// names the caller for analytics.
platform::Task<bool> InviteFriends(std::string source);

/// Returns the analytics name of a sharing method, such as e-mail. `channel` is the letter that ShareDialog uses for
/// it. Returns an empty string for 0.
std::string GetShareMethodName(char channel);

} // namespace client
