#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// For samples: one of data/community/events as the service tells it, begun so many hours ago. After 56 it is over.
/// Twenty take part, and the player stands where his points bring him: with 369 he is the fourth. `scope` makes another
/// type of event of it.
EventInstance RunSampleEvent(const std::string& name, int hours, int score, json::object scope = {});

} // namespace client
