#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts the chat messages of computer players in teams: greetings, and in the daytime also their new levels and
/// winning streaks. Posts each message once. If the service was down, posts the missed messages of the last two days.
void PostBotMessages(ServiceContext& context);

} // namespace backend
