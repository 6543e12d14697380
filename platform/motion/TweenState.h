#pragma once

#include "platform/motion/Tween.h"

namespace platform {

/// One tween, on the clock or as a step of a sequence.
struct TweenState {
    TweenState(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing);

    Seconds Now() const;
    /// Length with delay and loops; an endless one counts a single loop.
    Seconds Total() const;
    bool IsTargetGone() const { return hasTarget && !target; }
    /// Moves to a time since the start. Whether the end is reached.
    bool Seek(Seconds time);
    /// Stays at the end of a loop. Whether it is there, and may.
    bool Rest();
    void Rewind();
    void Complete();
    void End();
    /// Whoever hears of it may stop the tween, or put another callback there.
    void TellCompleted();

    bool hasTarget;
    Ref<const Object> target;
    std::unique_ptr<Motion> motion;
    Timing timing;
    Seconds startedAt;
    int loop = 0;
    bool hasBegun = false, isRunning = true, isInSequence = false;
    std::function<void()> completed;
    std::optional<Promise<void>> ended; // made for the first who waits
    std::function<void()> atEnd;        // for a sequence: its steps end with it
};

} // namespace platform
