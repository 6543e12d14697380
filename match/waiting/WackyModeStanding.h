#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "services/social/events/EventManager.h"

namespace client {

class EventLeaderboardWidget;
class StateSwitch;

/// In a match of a wacky mode: how everybody stands in its event, as long as that runs.
class WackyModeStanding : public platform::Component {
public:
    /// Hidden for all other matches.
    void Setup(const Match& match);
    /// Once, when the event ends before the player's eyes.
    bool HasEnded();

    static void Describe(platform::Description& d);

private:
    platform::Ref<EventLeaderboardWidget> wackyModeLeaderboard;
    platform::Ref<StateSwitch> wackyModeStateSwitch; // active, ended
    platform::Ref<platform::Text> wackyModeOverText;
    std::optional<EventInstance> activeWackyModeEvent;
    std::string format;
};

} // namespace client
