#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Switches between a button for a rewarded video and its replacement while none is available.
class RewardedVideoButtonToggle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateNow();
    /// Shows the replacement until the next check.
    void SetDisabled() { Show(false); }

private:
    void OnEnabled() override { UpdateNow(); } // so that no frame shows both
    void OnFrame() override;
    void Show(bool isReady);
    void OnClickUnavailable();

    platform::Ref<platform::Node> ready, notReady;
    platform::Seconds nextUpdate{0};
};

} // namespace client
