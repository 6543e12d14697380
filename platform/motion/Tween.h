#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "platform/motion/Curve.h"

namespace platform {

inline constexpr int Endless = -1;
/// Endless, too, but it rests where a loop ends while nobody uses the game: else a page that he has left open would be
/// drawn anew in every frame.
inline constexpr int WhileWatched = -2;

/// How long something moves, and how: `{.5s}`, `{.5s, Ease::OutBack}`, `{.length = .5s, .delay = 1s}`.
struct Timing {
    Seconds length{0};
    Curve ease;
    Seconds delay{0}; ///< once, before the first loop
    int loops = 1;
    bool backAndForth = false; ///< every second loop runs backwards
    bool onRealTime = false;   ///< goes on while the app is suspended
};

/// What a tween changes; knows nothing of time.
class Motion {
public:
    virtual ~Motion() = default;
    /// Called when the movement really starts, after its delay: the place to read the start value.
    virtual void Begin() {}
    /// `share` of the time, 0 to 1. The ease has not been applied to it yet.
    virtual void Apply(double share, const Curve& ease) = 0;
    /// The next loop starts from the top.
    virtual void Restart() {}
    /// Steps that work on such a target end here.
    virtual void StopWhere(const std::function<bool(const Object&)>& isMeant) {}
};

struct TweenState;

/// A handle on something that moves. It goes on without its handle, also while its target is hidden, and ends with it.
class Tween {
public:
    Tween() = default;
    /// Starts now; a length of 0 applies at once, inside this call.
    Tween(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing);

    bool IsRunning() const;
    /// Leaves everything as it stands; OnComplete isn't called.
    void Stop();
    /// Jumps to the end, which counts as completed.
    void Finish();

    /// Not called when the tween is stopped or its target destroyed.
    Tween& OnComplete(std::function<void()> callback);

    /// Waiting ends with the movement, however that ends.
    Task<void> Ended() const;
    OutcomeAwaiter<void> operator co_await() const { return Ended().operator co_await(); }

private:
    friend class TweenSequence;
    std::shared_ptr<TweenState> state;
};

/// Calls back after a time. Stop() cancels it.
Tween CallAfter(Seconds delay, std::function<void()> callback, bool onRealTime = false);

void StopTweens(const Object& target);
void StopTweensWhere(const std::function<bool(const Object& target)>& isMeant);
void StopAllTweens();
int RunningTweens();
/// Whether anything runs that will come to an end.
bool IsSomethingMoving();
/// Once a frame, before due waits go on: a movement of half a second is over when a wait of half a second ends.
void AdvanceTweens(bool isWatched = true);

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
    void Apply(double share, const Curve& ease) override { set(Mix(from, to, ease.At(share))); }

private:
    Get get;
    Set set;
    T from{}, to;
};

/// Moves a value of the target from where `get` finds it when the movement starts.
template <class T, class Get, class Set> Tween TweenValue(const Object& target, Get get, Set set, T to, Timing timing) {
    return Tween(&target, std::make_unique<ValueMotion<T, Get, Set>>(std::move(get), std::move(set), std::move(to)),
                 timing);
}

} // namespace platform
