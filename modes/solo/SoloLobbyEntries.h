#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The daily solo puzzle's entry at home. The card and the row differ only in their layout.
class SoloChallengeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { UpdateUI(); }
    void UpdateUI();
    void OnPlayClicked();

    std::vector<platform::Ref<platform::Text>> DateLabel, StreakLabel;
    platform::Ref<StateSwitch> stateSwitch; // "streak", "default"
    std::string trigger;                    // the caller, for analytics
};

} // namespace client
