#pragma once

#include "services/social/events/EventManager.h"
#include "ui/ShownRun.h"

namespace client {

// While an event for it runs, gems that are won at the tables count there as well.

/// The one that runs, else the one that has ended last. None before the first has begun.
std::optional<EventInstance> FindStarsEvent();
bool IsStarsEventRunning();
Run CurrentStarsEvent();
/// Tells it of a match that was won. It counts once.
void CountForStarsEvent(const std::string& matchId, int gems);

} // namespace client
