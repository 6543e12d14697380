#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The quest's card, among home's cards and on the page of events: how far the player is, and for how long.
class ProgressionQuestCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Setup();
    void OnPlayClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch; // "start", "active", "claim", "round_cooldown", "event_cooldown"
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> progressText;
    std::vector<platform::Ref<platform::Node>> levelCompleteIndicators;
};

} // namespace client
