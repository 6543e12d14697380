#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The row in the match list that starts or resumes the day's themed match.
class ThemedDailyPuzzleLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { UpdateUI(); }
    void UpdateUI();
    void OnPlayClicked();

    std::vector<platform::Ref<platform::Image>> ThemeIcons, BackgroundImages;
    platform::Ref<platform::Text> ThemeNameLabels;
    platform::Ref<StateSwitch> stateSwitch;
};

} // namespace client
