#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Shows a button for a rewarded video while a video is available, and another node while none is.
class RewardedVideoButtonToggle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateNow();
    /// Shows the node `notReady` until the next check for a video, half a second later.
    void SetDisabled() { Show(false); }

private:
    void OnEnabled() override { UpdateNow(); } // updates immediately, so that the two nodes are never both visible
    void OnFrame() override;
    void Show(bool isReady);
    void OnClickUnavailable();

    platform::Ref<platform::Node> ready, notReady;
    platform::Seconds nextUpdate{0};
};

} // namespace client
