#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts the chat messages of computer players in teams: greetings to people, and in the daytime news of levels and
/// winning streaks. Which messages are due depends only on the time. Each is posted once. After down time, the messages
/// of the last two days follow.
void PostBotMessages(ServiceContext& context);

} // namespace backend
