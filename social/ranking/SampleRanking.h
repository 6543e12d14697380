#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// Used by samples. Loads the event `name` from data/community/events, and starts it as if it had begun
/// `hoursSinceStart` hours ago. The event lasts 56 hours and has twenty players. `score` is the player's score and
/// determines the rank: 369 points give the fourth place. `scope` replaces the scope in the file unless it is empty.
EventInstance StartSampleEvent(const std::string& name, int hoursSinceStart, int score, json::object scope = {});

} // namespace client
