#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The daily solo puzzle's card on the home screen, or its row in the match list.
class SoloChallengeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { UpdateUI(); }
    void UpdateUI();
    void OnPlayClicked();

    std::vector<platform::Ref<platform::Text>> DateLabel, StreakLabel;
    platform::Ref<StateSwitch> stateSwitch; // states: "streak", "default"
    std::string trigger;                    // name of this entry, for analytics
};

} // namespace client
