#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// For samples: loads an event of data/community/events, which began `hours` ago and lasts 56 hours. There are twenty
/// players, and the player's rank follows from the score: with 369 it is the fourth. `scope` changes the type of the
/// event.
EventInstance RunSampleEvent(const std::string& name, int hours, int score, json::object scope = {});

} // namespace client
