#pragma once

#include "backend/Api.h"

namespace backend {

/// Whether both players' friends and matches together stay within the limits: each answer lists them all.
bool FitsTransferLimits(const Call& call, Id successor);

/// Moves the caller's friends, matches and team to another player, who may have some already. Points in leagues and
/// events stay. Returns false if it would take too long.
bool TransferGuestData(const Call& call, Id successor);

} // namespace backend
