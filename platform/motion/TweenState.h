#pragma once

#include "platform/motion/Tween.h"

namespace platform {

/// One tween, on the clock or as a step of a sequence.
struct TweenState {
    TweenState(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing);

    Seconds Now() const;
    /// Length with delay and loops; an endless one counts a single loop.
    Seconds Total() const;
    /// Nothing is left to move: for a sequence, in none of its steps.
    bool IsTargetGone() const {
        return hasTarget ? !target : !steps.empty() && std::ranges::all_of(steps, [](const auto& step) {
            return !step->isRunning || step->IsTargetGone();
        });
    }
    /// Moves to a time since the start. Whether the end is reached.
    bool Seek(Seconds time);
    void Rewind();
    void Complete();
    void End();

    bool hasTarget;
    Ref<const Object> target;
    std::unique_ptr<Motion> motion;
    Timing timing;
    Seconds startedAt;
    std::optional<Seconds> pausedAt;
    int loop = 0;
    bool hasBegun = false, isRunning = true, isInSequence = false;
    std::function<void()> completed, stepped;
    std::optional<Promise<void>> ended;             // made for the first who waits
    std::vector<std::shared_ptr<TweenState>> steps; // of a sequence
};

} // namespace platform
