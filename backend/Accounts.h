#pragma once

#include "backend/Api.h"

namespace backend {

void AddAccountActions(Actions& actions);

} // namespace backend
