#pragma once

#include "platform/scene/Description.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Button on the home screen that opens the ad ladder. If all steps are claimed, it shows the time until the ladder
/// starts again.
class W2ELadderButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void Refresh();
    void OnClick();

    platform::Ref<platform::Node> InactiveState, ActiveState, BadgeState;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Seconds nextUpdate{0};
};

} // namespace client
