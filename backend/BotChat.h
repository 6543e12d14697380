#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts the chat messages of computer players in teams.
void PostBotMessages(ServiceContext& context);

} // namespace backend
