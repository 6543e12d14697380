#pragma once

#include "backend/Api.h"

namespace backend {

/// What computer players say in the teams that they share with people: they greet, and tell of levels and winning
/// streaks at hours at which people play. It follows from the time alone, and each thing is said once, also when the
/// service was closed meanwhile.
void TalkInTeams(World& world);

} // namespace backend
