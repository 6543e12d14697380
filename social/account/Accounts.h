#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the screens and offers that turn a guest into a player with an account.
void RegisterAccounts(Features& features);

} // namespace client
