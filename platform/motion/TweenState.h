#pragma once

#include "platform/motion/Tween.h"

namespace platform {

/// The state of a tween, which runs by itself or as a step of a sequence.
struct TweenState {
    TweenState(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing);

    Seconds Now() const;
    /// Returns the length including the delay and all loops. An endless tween counts as a single loop.
    Seconds TotalLength() const;
    bool IsTargetGone() const { return hasTarget && !target; }
    /// Applies the motion as it is at `time`, counted from the start of the tween. Returns whether the end is reached.
    bool Seek(Seconds time);
    /// Pauses a tween with LoopWhileInUse if it is at the end of a loop. Returns whether the tween was paused. Called
    /// while the player does not use the game.
    bool PauseAtLoopEnd();
    void Rewind();
    void Complete();
    void End();
    /// Calls the callback of OnComplete, which may stop the tween or set another callback.
    void NotifyCompleted();

    bool hasTarget;
    Ref<const Object> target;
    std::unique_ptr<Motion> motion;
    Timing timing;
    Seconds startedAt;
    int loop = 0;
    bool hasBegun = false, isRunning = true, isInSequence = false;
    std::function<void()> onComplete;
    std::optional<Promise<void>> ended; // resolves at the end of the tween; created when first awaited
    std::function<void()> onEnd;        // set only for a sequence; ends its steps
};

} // namespace platform
