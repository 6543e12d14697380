#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// The moments at which an experiment can open the duel journey automatically.
enum class JourneyRedirect { Start, Home, NextMatch };

bool ShouldRedirectToJourney(const game::Player& player, int variant, JourneyRedirect trigger, platform::Time now);
/// Opens the duel journey if it is available and ShouldRedirectToJourney returns true. Returns whether the journey was
/// opened.
bool RedirectToJourney(JourneyRedirect trigger);

} // namespace client
