#include "platform/motion/TweenSequence.h"

#include "platform/motion/TweenState.h"

namespace platform {

class TweenSequence::Plan : public Motion {
public:
    Plan(std::vector<Step> steps, Seconds length) : steps(std::move(steps)), length(length) {
        std::ranges::stable_sort(this->steps, {}, &Step::at);
    }

    void Apply(double share, const Curve&) override {
        const Seconds now = share >= 1 ? length : length * share;
        for (size_t i = 0; i < steps.size(); ++i) {
            Step& step = steps[i];
            if (step.isDone || step.at > now + Seconds(1e-6)) continue; // sums of frame times are a hair off
            const auto tween = step.tween;
            if (!tween->isRunning || tween->IsTargetGone()) {
                step.isDone = true;
                continue;
            }
            step.isDone = tween->Seek(share >= 1 ? tween->Total() : now - step.at);
            if (tween->stepped) MainLoop::Get().Guard("a tween's step", tween->stepped);
            if (!step.isDone) continue;
            if (tween->completed) MainLoop::Get().Guard("a tween's end", tween->completed);
            if (tween->ended) tween->ended->Resolve();
        }
    }

    void Restart() override {
        for (Step& step : steps | std::views::reverse) {
            step.tween->Rewind();
            step.isDone = false;
        }
    }

    void StopWhere(const std::function<bool(const Object&)>& isMeant) override {
        for (const Step& step : steps) {
            const Object* target = step.tween->target.Get();
            if (target && isMeant(*target))
                step.tween->isRunning = false;
            else
                step.tween->motion->StopWhere(isMeant);
        }
    }

private:
    std::vector<Step> steps;
    Seconds length;
};

TweenSequence& TweenSequence::At(Seconds time, Tween step) {
    auto& tween = step.state;
    if (!tween) return *this;
    if (tween->hasBegun) { // a length of 0 has been applied already: its turn comes later
        tween->motion->Apply(0, tween->timing.ease);
        tween->hasBegun = false;
    }
    tween->isInSequence = true;
    latest = time;
    end = std::max(end, time + tween->Total());
    steps.push_back({time, std::move(tween)});
    return *this;
}

TweenSequence& TweenSequence::Then(Tween step) { return At(end, std::move(step)); }
TweenSequence& TweenSequence::With(Tween step) { return At(latest, std::move(step)); }

TweenSequence& TweenSequence::Pause(Seconds time) {
    end += time;
    return *this;
}

TweenSequence& TweenSequence::Call(std::function<void()> callback) { return Then(CallAfter({}, std::move(callback))); }

Tween TweenSequence::Start(int loops, bool onRealTime) {
    Tween whole(nullptr, std::make_unique<Plan>(steps, end),
                {.length = end, .ease = Ease::Linear, .loops = loops, .onRealTime = onRealTime});
    for (Step& step : std::exchange(steps, {})) whole.state->steps.push_back(std::move(step.tween));
    return whole;
}

} // namespace platform
