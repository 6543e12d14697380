#pragma once

#include "backend/Api.h"

namespace backend {

void AddLevelActions(Actions& actions);

} // namespace backend
