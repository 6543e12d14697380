#include "platform/motion/Tween.h"

#include "platform/core/Log.h"
#include "platform/motion/TweenState.h"

namespace platform {

namespace {

/// Absorbs rounding errors, so that a tween and a wait of the same length end in the same frame.
constexpr Seconds tolerance{1e-6};

std::vector<std::shared_ptr<TweenState>>& ActiveTweens() {
    static auto* running = new std::vector<std::shared_ptr<TweenState>>;
    return *running;
}

class NoMotion : public Motion {
    void Apply(double, const Curve&) override {}
};

void Advance(const std::shared_ptr<TweenState>& tween, bool isInUse) {
    if (!tween->isRunning || tween->isInSequence) return;
    if (tween->IsTargetGone()) return tween->End();
    try {
        if (!isInUse && tween->PauseAtLoopEnd()) return;
        const bool isOver = tween->Seek(tween->Now() - tween->startedAt);
        if (isOver && tween->isRunning) tween->Complete();
    } catch (const std::exception& error) {
        logger.Error("A tween ended early because of an error: {}", error.what());
        tween->End();
    }
}

} // namespace

TweenState::TweenState(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing)
    : hasTarget(target), target(target), motion(std::move(motion)), timing(timing), startedAt(Now()) {}

Seconds TweenState::Now() const { return timing.onRealTime ? MainLoop::Get().RealTime() : MainLoop::Get().FrameTime(); }

Seconds TweenState::TotalLength() const { return timing.delay + timing.length * std::max(1, timing.loops); }

bool TweenState::Seek(Seconds time) {
    time -= timing.delay;
    if (time < -tolerance) return false;
    if (!hasBegun) {
        motion->Begin();
        hasBegun = true;
    }
    const bool isEndless = timing.loops < 0 && timing.length > tolerance;
    const bool isOver = !isEndless && time >= timing.length * std::max(1, timing.loops) - tolerance;
    const int lastLoop = isEndless ? std::numeric_limits<int>::max() : std::max(1, timing.loops) - 1;
    const int currentLoop = isOver ? lastLoop : std::min<int>(lastLoop, int((time + tolerance) / timing.length));
    const auto apply = [&](int loopIndex, double progress) {
        motion->Apply(timing.backAndForth && loopIndex % 2 ? 1 - progress : progress, timing.ease);
    };
    if (currentLoop > loop) {
        apply(loop, 1);
        motion->Restart();
        loop = currentLoop;
    }
    apply(loop, isOver ? 1 : std::clamp((time - timing.length * loop) / timing.length, 0., 1.));
    return isOver;
}

bool TweenState::PauseAtLoopEnd() {
    const bool isOutbound = timing.backAndForth && loop % 2 == 0;
    const Seconds end = timing.delay + timing.length * (loop + 1);
    if (timing.loops != LoopWhileInUse || !hasBegun || isOutbound || Now() - startedAt < end - tolerance) return false;
    motion->Apply(timing.backAndForth ? 0 : 1, timing.ease);
    startedAt = Now() - end;
    return true;
}

void TweenState::Rewind() {
    if (hasBegun && !IsTargetGone()) motion->Apply(0, timing.ease);
    motion->Restart();
    loop = 0;
}

void TweenState::Complete() {
    isRunning = false;
    NotifyCompleted();
    End();
}

void TweenState::NotifyCompleted() {
    if (!onComplete) return;
    auto current = std::exchange(onComplete, {}); // the callback must not be destroyed while it runs
    MainLoop::Get().RunGuarded("a tween's completion callback", current);
    if (isRunning && !onComplete) onComplete = std::move(current); // needed again if the tween's sequence loops
}

void TweenState::End() {
    isRunning = false;
    if (ended) ended->Resolve();
    if (onEnd) std::exchange(onEnd, {})();
    onComplete = nullptr; // the callback may hold this tween, which would keep both in memory
}

Tween::Tween(const Object* target, std::unique_ptr<Motion> motion, const Timing& timing)
    : state(std::make_shared<TweenState>(target, std::move(motion), timing)) {
    if (state->TotalLength() > tolerance) {
        ActiveTweens().push_back(state);
        return;
    }
    state->Seek(Seconds(0));
    // Completes later: the caller may still add a callback, or put the tween into a sequence.
    MainLoop::Get().Post([state = state] {
        if (!state->isRunning || state->isInSequence) return;
        state->IsTargetGone() ? state->End() : state->Complete();
    });
}

bool Tween::IsRunning() const { return state && state->isRunning && !state->IsTargetGone(); }

void Tween::Stop() {
    if (state && state->isRunning) state->End();
}

void Tween::Finish() {
    if (!IsRunning()) return;
    state->Seek(state->TotalLength());
    state->Complete();
}

Tween& Tween::OnComplete(std::function<void()> callback) {
    if (IsRunning()) state->onComplete = std::move(callback);
    return *this;
}

Task<void> Tween::Ended() const {
    if (!IsRunning()) {
        Promise<void> finished;
        finished.Resolve();
        return finished.Wait();
    }
    if (!state->ended) state->ended.emplace();
    return state->ended->Wait();
}

Tween CallAfter(Seconds delay, std::function<void()> callback, bool onRealTime) {
    return Tween(nullptr, std::make_unique<NoMotion>(), {.delay = delay, .onRealTime = onRealTime})
        .OnComplete(std::move(callback));
}

void StopTweens(const Object& target) {
    StopTweensWhere([&](const Object& other) { return &other == &target; });
}

void StopTweensWhere(const std::function<bool(const Object&)>& isMatch) {
    const auto running = ActiveTweens(); // a copy, since ending a tween may start another
    for (const auto& tween : running) {
        if (!tween->isRunning || tween->isInSequence) continue;
        const Object* target = tween->target.Get();
        if (target && isMatch(*target))
            tween->End();
        else
            tween->motion->StopWhere(isMatch);
    }
}

void StopAllTweens() {
    for (const auto& tween : std::exchange(ActiveTweens(), {})) tween->End();
}

int CountRunningTweens() {
    return int(std::ranges::count_if(ActiveTweens(), [](const auto& tween) {
        return tween->isRunning && !tween->isInSequence && !tween->IsTargetGone();
    }));
}

bool HasFiniteTween() {
    return std::ranges::any_of(ActiveTweens(), [](const auto& tween) {
        return tween->isRunning && !tween->isInSequence && tween->timing.loops >= 0 && !tween->IsTargetGone();
    });
}

void AdvanceTweens(bool isInUse) {
    const size_t count = ActiveTweens().size(); // tweens that start meanwhile move from the next frame on
    for (size_t i = 0; i < count && i < ActiveTweens().size(); ++i)
        Advance(std::shared_ptr(ActiveTweens()[i]), isInUse);
    std::erase_if(ActiveTweens(), [](const auto& tween) { return !tween->isRunning || tween->isInSequence; });
}

} // namespace platform
