#pragma once

#include "backend/Api.h"

namespace backend {

void AddRewardedActions(Actions& actions);

} // namespace backend
