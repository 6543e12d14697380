#pragma once

#include "backend/Api.h"

namespace backend {

void AddTurnActions(Actions& actions);

} // namespace backend
