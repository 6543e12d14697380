#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts what computer players say in teams with people: greetings, and in the daytime news of levels and winning
/// streaks. Which messages are due depends only on the time. Each is posted once, even after down time.
void PostBotMessages(ServiceContext& context);

} // namespace backend
