#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/motion/Curve.h"

namespace platform {

inline constexpr int Endless = -1;
/// Like Endless, but pauses at the end of a loop while there is no input. Otherwise an idle page would be redrawn in
/// every frame.
inline constexpr int LoopWhileInUse = -2;

/// Duration, ease and loops of a tween: `{.5s}`, `{.5s, Ease::OutBack}`, `{.length = .5s, .delay = 1s}`.
struct Timing {
    Seconds length{0};
    Curve ease;
    Seconds delay{0}; ///< once, before the first loop
    int loops = 1;
    bool backAndForth = false; ///< every second loop runs backwards
    bool onRealTime = false;   ///< uses the real time, which continues while the app is suspended
};

/// The change that a tween makes, independent of its timing.
class Motion {
public:
    virtual ~Motion() = default;
    /// Reads the start value. Called when the movement starts, after its delay.
    virtual void Begin() {}
    /// Moves the target to its state at `progress`, the share of the duration that has passed, from 0 to 1. `ease` is
    /// not yet applied to this number.
    virtual void Apply(double progress, const Curve& ease) = 0;
    /// Called before each repetition of the motion.
    virtual void Restart() {}
    /// If this motion is a sequence, stops those of its steps whose target matches.
    virtual void StopWhere(const std::function<bool(const Object&)>& isMatch) {}
};

struct TweenState;

/// A handle to an animation. The animation runs on without the handle, even while its target is hidden, and ends with
/// the target.
class Tween {
public:
    Tween() = default;
    /// Starts the tween immediately. If both its length and its delay are 0, applies the end value before this call
    /// returns.
    Tween(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing);

    bool IsRunning() const;
    /// Stops at the current value. The callback of OnComplete is not called.
    void Stop();
    /// Jumps to the end and calls the callback of OnComplete.
    void Finish();

    /// Sets a callback for the end of the tween. It is not called if the tween is stopped or its target is destroyed.
    Tween& OnComplete(std::function<void()> callback);

    /// Completes when the movement ends or is stopped.
    Task<void> Ended() const;
    OutcomeAwaiter<void> operator co_await() const { return Ended().operator co_await(); }

private:
    friend class TweenSequence;
    std::shared_ptr<TweenState> state;
};

/// Calls `callback` after `delay`. Stop() on the returned tween cancels the call.
Tween CallAfter(Seconds delay, std::function<void()> callback, bool onRealTime = false);

void StopTweens(const Object& target);
void StopTweensWhere(const std::function<bool(const Object& target)>& isMatch);
void StopAllTweens();
int CountRunningTweens();
/// Whether a tween is running that will end by itself.
bool HasFiniteTween();
/// Moves all running tweens to the current time. Call this once a frame, before timers run. If `isInUse` is false,
/// tweens with LoopWhileInUse pause at the end of a loop.
void AdvanceTweens(bool isInUse = true);

// --- Moving any value.

template <class T> T Mix(const T& from, const T& to, double share) {
    if constexpr (std::is_integral_v<T>)
        return T(std::llround(double(from) + (double(to) - double(from)) * share));
    else if constexpr (std::is_floating_point_v<T>)
        return T(from + (to - from) * share);
    else
        return from + (to - from) * float(share);
}
inline Colour Mix(const Colour& from, const Colour& to, double share) {
    return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share), Mix(from.a, to.a, share)};
}

template <class T, class Get, class Set> class ValueMotion : public Motion {
public:
    ValueMotion(Get get, Set set, T to) : get(std::move(get)), set(std::move(set)), to(std::move(to)) {}
    void Begin() override { from = get(); }
    void Apply(double progress, const Curve& ease) override { set(Mix(from, to, ease.At(progress))); }

private:
    Get get;
    Set set;
    T from{}, to;
};

/// Animates a value of the target from its current value, which `get` returns at the start, to the value `to`.
template <class T, class Get, class Set> Tween TweenValue(const Object& target, Get get, Set set, T to, Timing timing) {
    return Tween(&target, std::make_unique<ValueMotion<T, Get, Set>>(std::move(get), std::move(set), std::move(to)),
                 timing);
}

} // namespace platform
