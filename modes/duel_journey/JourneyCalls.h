#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// The moment at which an experiment opens the duel journey: at the start, instead of home, or instead of the next
/// match. Each variant uses one moment, at most once a day, for players who have not played the journey for two days.
enum class JourneyCall { Start, Home, NextMatch };

bool IsCalledToJourney(const game::Player& player, int variant, JourneyCall insteadOf, platform::Time now);
/// Opens the journey if the experiment asks for it. Returns whether it did.
bool CallToJourney(JourneyCall insteadOf);

} // namespace client
