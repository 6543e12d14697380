#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "services/social/events/EventManager.h"

namespace client {

class EventLeaderboardWidget;
class StateSwitch;

/// Shows the leaderboard of the running event, in wacky matches.
class WackyModeStanding : public platform::Component {
public:
    /// Hides the leaderboard in all other matches.
    void Setup(const Match& match);
    /// Returns true once, when the event ends while it is shown.
    bool PollEnd();

    static void Describe(platform::Description& d);

private:
    platform::Ref<EventLeaderboardWidget> wackyModeLeaderboard;
    platform::Ref<StateSwitch> wackyModeStateSwitch; // states: active, ended
    platform::Ref<platform::Text> wackyModeOverText;
    std::optional<EventInstance> activeWackyModeEvent;
    std::string format;
};

} // namespace client
