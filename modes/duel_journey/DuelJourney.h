#pragma once

#include "ui/Features.h"

namespace client {

/// Each week a way of duels that leads to a boss.
void RegisterDuelJourney(Features& features);

} // namespace client
