#pragma once

#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Button on the home screen that leads to the subscription. Also shows the remaining time without ads, if there is
/// any.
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
