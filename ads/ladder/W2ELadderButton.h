#pragma once

#include "platform/scene/Description.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Leads to the ladder from home. After its last step it tells when there is a new one.
class W2ELadderButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void Refresh();
    void OnClick();

    platform::Ref<platform::Node> InactiveState, ActiveState, BadgeState;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Seconds nextLook{0};
};

} // namespace client
