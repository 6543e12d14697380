#pragma once

#include "backend/Api.h"

namespace backend {

void AddSmallActions(Actions& actions);

} // namespace backend
