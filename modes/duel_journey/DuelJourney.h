#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the duel journey: a weekly series of duels against bots that ends with a boss.
void RegisterDuelJourney(Features& features);

} // namespace client
