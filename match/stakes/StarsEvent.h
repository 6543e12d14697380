#pragma once

#include "services/social/events/EventManager.h"
#include "ui/ObservedRun.h"

namespace client {

// While a stars event runs, gems won in matches for stakes also count as points in that event.

/// Returns the running event or, if no event is running, the latest one. Returns none if no event has begun yet.
std::optional<EventInstance> FindStarsEvent();
bool IsStarsEventRunning();
Run CurrentStarsEvent();
/// Adds the gems of a won match to the running event; does nothing if no event is running. Each match counts once.
void CountForStarsEvent(const std::string& matchId, int gems);

} // namespace client
