#pragma once

#include "backend/Api.h"

namespace backend {

/// False if the guest and the recipient together have too many friends or matches.
bool FitsTransferLimits(const Call& call, Id recipient);

/// Moves the friends and matches of the guest, who is the caller, to the account that the guest signs in to. Also moves
/// the team membership, unless that account has a team. Points in leagues and events are not moved. Returns false if
/// moving the matches would take too long.
bool TransferGuestData(const Call& call, Id recipient);

} // namespace backend
