#pragma once

#include "platform/draw/Text.h"
#include "state/LivePlayer.h"

namespace client {

/// Button on the home screen that is visible while the chain of offers is open.
class ProgressiveHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnClaimed(const game::ClaimedNextProgressiveIapRewardsModelEvent&) { Render(); }
    void Render();
    void OnClicked();

    platform::Ref<platform::Text> label;
};

} // namespace client
