#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "services/social/events/EventManager.h"

namespace client {

class EventLeaderboardWidget;
class StateSwitch;

/// In matches of a wacky mode, shows the event's leaderboard, or says that the event is over.
class WackyModeStanding : public platform::Component {
public:
    /// In matches of a wacky mode, shows the leaderboard, or that the event is over. Hidden in other matches.
    void Setup(const Match& match);
    /// Returns true in the first call after the match's event has ended, and false in all other calls.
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
