#pragma once

#include "backend/Api.h"

namespace backend {

/// Whether the friends and matches of both players together stay within the limits. Answers list all of them, and would
/// otherwise become too long.
bool FitsTransferLimits(const Call& call, Id successor);

/// Moves the caller's friends and matches to `successor`, and the team membership unless `successor` has a team. Points
/// in leagues and events are not moved. Returns false if moving the matches would take too long.
bool TransferGuestData(const Call& call, Id successor);

} // namespace backend
