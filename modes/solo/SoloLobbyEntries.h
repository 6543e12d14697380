#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The way from home to the day's solo puzzle: a card and a row, which differ in their layout only.
class SoloChallengeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { UpdateUI(); }
    void UpdateUI();
    void OnPlayClicked();

    std::vector<platform::Ref<platform::Text>> DateLabel, StreakLabel;
    platform::Ref<StateSwitch> stateSwitch; // "streak", "default"
    std::string trigger;                    // what led to the game, for analytics
};

} // namespace client
