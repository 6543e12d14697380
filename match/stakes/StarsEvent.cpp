#include "match/stakes/StarsEvent.h"

#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"

namespace client {

namespace {

constexpr std::string_view starsActionType = "EventStarsWon";

/// Returns the running stars event. If none is running, returns the latest one; null if none has begun yet.
const EventInstance* FindLatestStarsEvent() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return nullptr;
    const EventInstance* latest = nullptr;
    // The events are sorted by their end. So the first one that has not ended is the running one.
    for (const EventInstance& event : social->Events->Catalog()) {
        if (event.Registration.empty() || event.Registration.front().ActionType != starsActionType ||
            !event.HasStarted())
            continue;
        latest = &event;
        if (!event.HasEnded()) break;
    }
    return latest;
}

} // namespace

std::optional<EventInstance> FindStarsEvent() {
    const EventInstance* event = FindLatestStarsEvent();
    return event ? std::optional(*event) : std::nullopt;
}

Run CurrentStarsEvent() {
    const EventInstance* event = FindLatestStarsEvent();
    return event ? Run{event->UniqueId, event->HasEnded()} : Run();
}

bool IsStarsEventRunning() {
    const Run run = CurrentStarsEvent();
    return run.id && !run.isOver;
}

void CountForStarsEvent(const std::string& matchId, int gems) {
    const auto event = FindStarsEvent();
    if (event && !event->HasEnded()) ServiceLocator::Social->Events->AddPoints(*event, gems, "stars " + matchId);
}

} // namespace client
