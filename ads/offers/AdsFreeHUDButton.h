#pragma once

#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows at home whether the player has his quiet, and for how long, and leads to more of it.
class AdsFreeHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<TimeLeftLabel> timeLeftLabel;
    platform::Time adsFreeTill{};
};

} // namespace client
