#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// Used by samples. Loads an event from data/community/events, which began `hours` ago and lasts 56 hours. It has
/// twenty players, and `score` determines the player's rank: 369 points give the fourth place. `scope` can replace the
/// type of the event.
EventInstance RunSampleEvent(const std::string& name, int hours, int score, json::object scope = {});

} // namespace client
