#include "platform/motion/TweenSequence.h"

#include "platform/motion/TweenState.h"

namespace platform {

class TweenSequence::SequenceMotion : public Motion {
public:
    SequenceMotion(std::vector<Step> steps, Seconds length) : steps(std::move(steps)), length(length) {
        std::ranges::stable_sort(this->steps, {}, &Step::startTime);
    }

    void Apply(double progress, const Curve&) override {
        const Seconds now = progress >= 1 ? length : length * progress;
        for (size_t i = 0; i < steps.size(); ++i) {
            Step& step = steps[i];
            // Tolerates rounding errors of frame times.
            if (step.isDone || step.startTime > now + Seconds(1e-6)) continue;
            const auto tween = step.tween;
            if (!tween->isRunning || tween->IsTargetGone()) {
                step.isDone = true;
                continue;
            }
            step.isDone = tween->Seek(progress >= 1 ? tween->TotalLength() : now - step.startTime);
            if (!step.isDone) continue;
            tween->NotifyCompleted();
            // Creates the promise even if no caller is waiting yet, since Ended() may be called later.
            if (!tween->ended) tween->ended.emplace();
            tween->ended->Resolve();
        }
    }

    void Restart() override {
        if (endlessSequence && AreTargetsGone()) return endlessSequence->End();
        for (Step& step : steps | std::views::reverse) {
            step.tween->Rewind();
            step.isDone = false;
        }
    }

    void StopWhere(const std::function<bool(const Object&)>& isMatch) override {
        for (const Step& step : steps) {
            const Object* target = step.tween->target.Get();
            if (target && isMatch(*target))
                step.tween->isRunning = false;
            else
                step.tween->motion->StopWhere(isMatch);
        }
    }

    TweenState* endlessSequence = nullptr; // state of the whole sequence if it loops for ever, else null

private:
    bool AreTargetsGone() const {
        const auto isGone = [](const Step& step) { return !step.tween->isRunning || step.tween->IsTargetGone(); };
        return std::ranges::any_of(steps, isGone) &&
               std::ranges::all_of(steps, [&](const Step& step) { return !step.tween->hasTarget || isGone(step); });
    }

    std::vector<Step> steps;
    Seconds length;
};

TweenSequence& TweenSequence::At(Seconds time, Tween step) {
    auto& tween = step.state;
    if (!tween) return *this;
    // A tween of length 0 applies its end value when it is created. Undoes that, since the sequence runs the tween
    // later.
    if (tween->hasBegun) {
        tween->motion->Apply(0, tween->timing.ease);
        tween->hasBegun = false;
    }
    tween->isInSequence = true;
    previousStart = time;
    end = std::max(end, time + tween->TotalLength());
    steps.push_back({time, std::move(tween)});
    return *this;
}

TweenSequence& TweenSequence::Then(Tween step) { return At(end, std::move(step)); }
TweenSequence& TweenSequence::With(Tween step) { return At(previousStart, std::move(step)); }

TweenSequence& TweenSequence::Pause(Seconds time) {
    end += time;
    return *this;
}

Tween TweenSequence::Start(int loops, bool onRealTime) {
    auto allSteps = std::exchange(steps, {});
    auto motion = std::make_unique<SequenceMotion>(allSteps, end);
    SequenceMotion& started = *motion;
    Tween sequence(nullptr, std::move(motion),
                   {.length = end, .ease = Ease::Linear, .loops = loops, .onRealTime = onRealTime});
    if (loops < 0) started.endlessSequence = sequence.state.get();
    sequence.state->onEnd = [allSteps = std::move(allSteps)] {
        for (const Step& step : allSteps) step.tween->End();
    };
    return sequence;
}

} // namespace platform
