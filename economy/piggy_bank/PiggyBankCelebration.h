#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/AnimationPlayer.h"

namespace client {

/// Animation after a perfect turn: a coin falls into the piggy bank, or bounces off if the bank is full.
class PiggyBankCelebration : public platform::Component {
public:
    static platform::Task<void> Play(platform::Ref<platform::Node> parent, float speed);
    static void Describe(platform::Description& d);

private:
    platform::Task<void> Play(bool hadRoom, int coins);
    /// Ends the wait for the animation, since a disabled animation never calls OnAnimationFinished.
    void OnDisabled() override { finished.Resolve(); }
    void OnAnimationFinished() { finished.Resolve(); }

    platform::Ref<platform::Text> amountLabel;
    platform::Ref<platform::AnimationPlayer> pigAnimator;
    platform::Promise<void> finished;
};

} // namespace client
