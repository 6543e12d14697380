#pragma once

#include "platform/core/Time.h"

namespace game {
class Player;
}

namespace client {

/// The moments at which an experiment can open the duel journey automatically: when the game starts, when the player
/// would return to the home screen, or when the next match would open. Each variant of the experiment uses only one of
/// them. It opens the journey at most once a day, and only for players who have not played it for two days.
enum class JourneyRedirect { Start, Home, NextMatch };

bool ShouldRedirectToJourney(const game::Player& player, int variant, JourneyRedirect trigger, platform::Time now);
/// Opens the journey if the player's experiment variant redirects at this point. Returns whether it was opened.
bool RedirectToJourney(JourneyRedirect trigger);

} // namespace client
