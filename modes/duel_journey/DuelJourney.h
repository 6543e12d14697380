#pragma once

#include "ui/Features.h"

namespace client {

/// A weekly series of duels against bots that ends with a boss.
void RegisterDuelJourney(Features& features);

} // namespace client
