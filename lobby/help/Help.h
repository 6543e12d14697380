#pragma once

#include "ui/Features.h"

namespace client {

/// Lets the player ask somebody to play, in the way that he prefers: whether he did. The source says what led here, for
/// analytics.
platform::Task<bool> InviteFriends(std::string source);

void RegisterHelp(Features& features);

} // namespace client
