#pragma once

#include "services/social/events/EventInstance.h"

namespace client {

/// For samples: an event as the service tells it, that began so many hours ago and ends a day later, with the player on
/// the fourth place among twenty.
EventInstance RunSampleEvent(const std::string& templateName, const json::object& configuration, int hours, int score);

} // namespace client
