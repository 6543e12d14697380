#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// An experiment: whoever has not been on his journey of duels for two days finds himself there when the game opens, or
/// instead of at home or in his next match, once a day each.
enum class JourneyCall { Start, Home, NextMatch };

bool IsCalledToJourney(const game::Player& player, int variant, JourneyCall insteadOf, platform::Time now);
/// Whether he is on his way there now.
bool CallToJourney(JourneyCall insteadOf);

} // namespace client
