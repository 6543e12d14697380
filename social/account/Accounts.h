#pragma once

#include "ui/Features.h"

namespace client {

/// What leads a player from a guest to somebody whom the game knows on every device.
void RegisterAccounts(Features& features);

} // namespace client
