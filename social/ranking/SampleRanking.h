#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// Starts the event `name` from data/community/events for a sample, with a ranking of twenty players. The event lasts
/// 56 hours and began `hoursSinceStart` hours ago. `score` is the player's score; 369 points give the fourth place. If
/// `scope` is not empty, it replaces the scope in the file.
EventInstance StartSampleEvent(const std::string& name, int hoursSinceStart, int score, json::object scope = {});

} // namespace client
