#pragma once

#include "backend/Api.h"

namespace backend {

void AddLinkAndCodeActions(Actions& actions);

} // namespace backend
