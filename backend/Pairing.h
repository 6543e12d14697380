#pragma once

#include "backend/Api.h"

namespace backend {

/// Adds a bot to those of the caller's matches that have waited for a person for some time.
void FillWaitingMatches(const Call& call);

void AddPairingActions(Actions& actions);

} // namespace backend
