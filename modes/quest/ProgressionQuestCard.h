#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The quest's card at home and on the events page, with the player's progress and the time left.
class ProgressionQuestCard : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Setup();
    void OnPlayClicked();
    void OnHelpClicked();

    /// The states are "start", "active", "claim", "round_cooldown", "last_round" and "event_cooldown".
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> progressText;
    std::vector<platform::Ref<platform::Node>> levelCompleteIndicators;
};

} // namespace client
