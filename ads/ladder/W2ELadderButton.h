#pragma once

#include "platform/scene/Description.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Opens the ladder from the home screen. Once all steps are claimed, the button shows the time until the reset.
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
