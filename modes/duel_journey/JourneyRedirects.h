#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// The moments at which an experiment can open the duel journey automatically.
enum class JourneyRedirect { Start, Home, NextMatch };

bool ShouldRedirectToJourney(const game::Player& player, int variant, JourneyRedirect trigger, platform::Time now);
/// Opens the journey if the player's experiment variant redirects at this point. Returns whether it was opened.
bool RedirectToJourney(JourneyRedirect trigger);

} // namespace client
