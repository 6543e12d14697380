#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/AnimationPlayer.h"

namespace client {

/// Shows a coin that falls into the piggy bank after a perfect turn, or off it if the bank is full.
class PiggyBankCelebration : public platform::Component {
public:
    /// Plays at `parent` on the board and returns when it ends; at once if the bank is empty.
    static platform::Task<void> Play(platform::Ref<platform::Node> parent, float speed);
    static void Describe(platform::Description& d);

private:
    platform::Task<void> Play(bool hadRoom, int coins);
    void OnDisabled() override { finished.Resolve(); } // a disabled animation never finishes
    void OnAnimationFinished() { finished.Resolve(); }

    platform::Ref<platform::Text> amountLabel;
    platform::Ref<platform::AnimationPlayer> pigAnimator;
    platform::Promise<void> finished;
};

} // namespace client
