#pragma once

#include "ui/Features.h"

namespace client {

/// The list of the player's friends, and of those whom he wants to hear no more of.
void RegisterFriends(Features& features);

} // namespace client
