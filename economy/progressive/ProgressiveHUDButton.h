#pragma once

#include "platform/draw/Text.h"
#include "state/LivePlayer.h"

namespace client {

/// The home screen's button for the chain of offers, in which each step unlocks the next. Visible while the player can
/// take a step.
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
