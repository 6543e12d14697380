#pragma once

#include "backend/Api.h"

namespace backend {

/// Adds a bot to each of the caller's matches for which no other player was found in time.
void FillWaitingMatches(const Call& call);

void AddPairingActions(Actions& actions);

} // namespace backend
