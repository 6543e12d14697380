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
    /// Moves to a time since the start. Returns whether the end is reached.
    bool Seek(Seconds time);
    /// For tweens that loop only while the player uses the game (LoopWhileInUse). If the tween is at the end of a loop,
    /// pauses it and returns true.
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
    std::optional<Promise<void>> ended; // created when first awaited
    std::function<void()> onEnd;        // set only for a sequence; ends its steps
};

} // namespace platform
