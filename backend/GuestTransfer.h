#pragma once

#include "backend/Api.h"

namespace backend {

/// False if the guest and the recipient together have too many friends or matches.
bool FitsTransferLimits(const Call& call, Id recipient);

/// Returns false if moving the matches would take too long.
bool TransferGuestData(const Call& call, Id recipient);

} // namespace backend
