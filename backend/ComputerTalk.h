#pragma once

#include "backend/Api.h"

namespace backend {

/// Posts what computer players say in teams with people: greetings, and news of levels and winning streaks in the
/// daytime. It depends only on the time. Each message is posted once, even after down time.
void TalkInTeams(ServiceContext& context);

} // namespace backend
