#pragma once

#include "backend/Api.h"

namespace backend {

void PostBotMessages(ServiceContext& context);

} // namespace backend
