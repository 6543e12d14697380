#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts the chat messages of computer players in teams. They greet people, and report their new levels and winning
/// streaks in the daytime. Which messages are due depends only on the time. Each message is posted once. If the service
/// was down, posts the missed messages of the last two days.
void PostBotMessages(ServiceContext& context);

} // namespace backend
