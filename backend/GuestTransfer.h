#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns false if the guest and the recipient together have too many friends, blocked players or matches for a
/// transfer.
bool FitsTransferLimits(const Call& call, Id recipient);

/// Moves the matches, friends and team membership of the caller, a guest, to the account `recipient`. Returns false if
/// the matches are so large that moving them would take too long.
bool TransferGuestData(const Call& call, Id recipient);

} // namespace backend
