#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// An experiment that opens the duel journey for players who have not played it for two days, at most once a day. Each
/// variant does so at another moment: at the start, instead of home, or instead of the next match.
enum class JourneyCall { Start, Home, NextMatch };

bool IsCalledToJourney(const game::Player& player, int variant, JourneyCall insteadOf, platform::Time now);
/// Opens the journey if the experiment asks for it. Returns whether it did.
bool CallToJourney(JourneyCall insteadOf);

} // namespace client
