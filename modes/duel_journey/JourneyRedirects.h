#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// When an experiment opens the duel journey automatically: at the start of the game, instead of the home screen, or
/// instead of the next match. Each variant of the experiment uses one of these, at most once a day, and only for
/// players who have not played the journey for two days.
enum class JourneyRedirect { Start, Home, NextMatch };

bool ShouldRedirectToJourney(const game::Player& player, int variant, JourneyRedirect trigger, platform::Time now);
/// Opens the journey if the player's experiment variant redirects at this point. Returns whether it was opened.
bool RedirectToJourney(JourneyRedirect trigger);

} // namespace client
