#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A button for a video, and what stands in its place while there is none.
class RewardedVideoButtonToggle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void UpdateNow();
    /// Shows the button as without a video, until it looks again.
    void SetDisabled() { Show(false); }

private:
    void OnEnabled() override { UpdateNow(); } // at once: no frame shows both
    void OnFrame() override;
    void Show(bool isReady);
    void OnClickUnavailable();

    platform::Ref<platform::Node> ready, notReady;
    platform::Seconds nextLook{0};
};

} // namespace client
