#pragma once

#include "platform/draw/Text.h"
#include "platform/motion/AnimationPlayer.h"

namespace client {

/// After a perfect turn a coin falls into the piggy bank, or off it when it is full.
class PiggyBankCelebration : public platform::Component {
public:
    /// In that place on the board. Ends with it; at once for a player without anything in his bank.
    static platform::Task<void> Play(platform::Ref<platform::Node> place, float speed);
    static void Describe(platform::Description& d);

private:
    platform::Task<void> Play(bool hadRoom, int coins);
    void OnDisabled() override { finished.Resolve(); } // nobody waits for what stands still
    void OnAnimationFinished() { finished.Resolve(); }

    platform::Ref<platform::Text> amountLabel;
    platform::Ref<platform::AnimationPlayer> pigAnimator;
    platform::Promise<void> finished;
};

} // namespace client
