#pragma once

#include "platform/motion/Tween.h"

namespace platform {

/// Plays several tweens one after another, or at the same time. Each tween reads its start value when it begins, not
/// when it is added.
class TweenSequence {
public:
    /// Adds a step after all others.
    TweenSequence& Then(Tween step);
    /// Adds a step that starts at the same time as the previous one.
    TweenSequence& With(Tween step);
    TweenSequence& At(Seconds time, Tween step);
    TweenSequence& Pause(Seconds time);

    Tween Start(int loops = 1, bool onRealTime = false);

private:
    struct Step {
        Seconds startTime;
        std::shared_ptr<TweenState> tween;
        bool isDone = false;
    };
    class SequenceMotion;

    std::vector<Step> steps;
    Seconds previousStart{0}, end{0};
};

} // namespace platform
