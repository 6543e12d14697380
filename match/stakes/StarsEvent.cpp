#include "match/stakes/StarsEvent.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "services/social/SocialManager.h"

namespace client {

namespace {
constexpr std::string_view starsWon = "EventStarsWon";
}

std::optional<EventInstance> FindStarsEvent() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return {};
    const platform::Time now = GameTime::Now();
    std::optional<EventInstance> last;
    for (const EventInstance& event : social->Events->Catalog()) { // the one that ends first comes first
        if (event.Registration.empty() || event.Registration.front().ActionType != starsWon || event.StartsOn > now)
            continue;
        last = event;
        if (now < event.EndsOn) break;
    }
    return last;
}

bool IsStarsEventRunning() {
    const auto event = FindStarsEvent();
    return event && GameTime::Now() < event->EndsOn;
}

Run CurrentStarsEvent() {
    const auto event = FindStarsEvent();
    return event ? Run{event->UniqueId, event->HasEnded()} : Run();
}

void CountForStarsEvent(const std::string& matchId, int gems) {
    const auto event = FindStarsEvent();
    if (event && GameTime::Now() < event->EndsOn)
        ServiceLocator::Social->Events->Earn(*event, gems, "stars " + matchId);
}

} // namespace client
