#include "platform/core/Log.h"
#include "platform/motion/Path.h"
#include "platform/motion/TweenSequence.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

struct Kite : Object {
    float height = 0;
    int knots = 0;
    void Destroy() { MarkDestroyed(); }
};

class TweenTest : public testing::Test {
public:
    ~TweenTest() override {
        StopAllTweens();
        loop.CancelAllWaits();
    }
    void Step(Seconds time) {
        loop.Advance(time);
        AdvanceTweens();
        loop.RunTimers();
        loop.RunReady();
    }
    Tween Fly(float to, Timing timing) {
        return TweenValue(*kite, [this] { return kite->height; }, [this](float h) { kite->height = h; }, to, timing);
    }

    MainLoop& loop = MainLoop::Get();
    std::shared_ptr<Kite> kite = std::make_shared<Kite>();
    std::string events;
};

TEST_F(TweenTest, ReadsTheStartValueAfterTheDelay) {
    Fly(10, {.length = 1s, .ease = Ease::Linear, .delay = 1s});
    Step(900ms);
    kite->height = 6;
    Step(600ms);
    EXPECT_FLOAT_EQ(kite->height, 8);
    Step(1s);
    EXPECT_FLOAT_EQ(kite->height, 10);
    EXPECT_EQ(CountRunningTweens(), 0);
}

TEST_F(TweenTest, LoopWhileInUsePausesAtTheStartValue) {
    Fly(10, {.length = 1s, .ease = Ease::Linear, .loops = LoopWhileInUse, .backAndForth = true});
    Step(500ms);
    for (const Seconds time : {600ms, 1000ms, 300ms, 700ms}) {
        loop.Advance(time);
        AdvanceTweens(false);
    }
    EXPECT_FLOAT_EQ(kite->height, 0);
    Step(300ms);
    EXPECT_FLOAT_EQ(kite->height, 3);
}

TEST_F(TweenTest, ZeroLengthAppliesTheEndValueAtOnce) {
    auto tween = Fly(5, {});
    EXPECT_FLOAT_EQ(kite->height, 5);
    tween.OnComplete([this] { events += "done"; });
    loop.RunReady();
    EXPECT_EQ(events, "done");
}

TEST_F(TweenTest, IsOverBeforeAWaitOfTheSameLengthEnds) {
    loop.AdvanceSuspended(123456.789s); // makes frame time and real time differ, as after the app was suspended
    auto awaitTweenLength = [](TweenTest* test) -> Task<void> {
        const auto tween = test->Fly(1, {500ms});
        co_await Wait(500ms);
        test->events += tween.IsRunning() ? "early" : "over";
    };
    for (int flight = 0; flight < 20; ++flight) {
        events.clear();
        const auto done = awaitTweenLength(this);
        while (!done.IsReady()) Step(Seconds(1. / 60));
        EXPECT_EQ(events, "over");
    }
}

TEST_F(TweenTest, EndedCompletesHoweverTheTweenEnds) {
    const struct {
        const char* name;
        std::function<void(Tween&)> end;
        float height;
        bool isCompleted;
    } cases[] = {
        {"runs to its end", [this](Tween&) { Step(2s); }, 10, true},
        {"stopped", [](Tween& tween) { tween.Stop(); }, 5, false},
        {"finished early", [](Tween& tween) { tween.Finish(); }, 10, true},
        {"stopped by its target", [this](Tween&) { StopTweens(*kite); }, 5, false},
        {"everything stopped", [](Tween&) { StopAllTweens(); }, 5, false},
        {"target destroyed", [this](Tween&) { kite->Destroy(), Step(2s); }, 5, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        kite = std::make_shared<Kite>();
        bool isCompleted = false;
        auto tween = Fly(10, {1s, Ease::Linear});
        tween.OnComplete([&] { isCompleted = true; });
        const auto ended = tween.Ended();
        Step(500ms);
        EXPECT_FALSE(ended.IsReady());
        c.end(tween);
        Step(1s);
        EXPECT_TRUE(ended.IsReady());
        EXPECT_TRUE(tween.Ended().IsReady()) << "the end can be awaited after the tween has ended";
        EXPECT_FALSE(tween.IsRunning());
        EXPECT_FLOAT_EQ(kite->height, c.height);
        EXPECT_EQ(isCompleted, c.isCompleted);
    }
}

TEST_F(TweenTest, ACallbackMayStopItsOwnTween) {
    Tween tween = Fly(10, {1s});
    std::shared_ptr<void> captured(nullptr, [this](void*) { events += "let go"; });
    tween.OnComplete([&tween, captured = std::move(captured), this] {
        tween.Stop();
        events += "stopped, ";
    });
    Step(1s);
    EXPECT_EQ(events, "stopped, let go") << "captured objects must outlive the running callback";
}

TEST_F(TweenTest, SettersMayStartOtherTweens) {
    TweenValue(
        *kite, [this] { return kite->height; },
        [this](float height) {
            kite->height = height;
            for (int i = 0; i < 100; ++i) Fly(0, {.length = 1s, .delay = 1h});
        },
        10.f, {1s})
        .OnComplete([this] { events += "up"; });
    Step(1s);
    EXPECT_EQ(events, "up");
}

TEST_F(TweenTest, TweensEndWithTheirTarget) {
    Fly(10, {.length = 1s, .delay = 2s});
    TweenSequence()
        .Then(Fly(10, {1s}))
        .Then(CallAfter({}, [this] { events += "top "; }))
        .Then(Fly(0, {1s}))
        .Start(Endless);
    Step(1500ms);
    EXPECT_EQ(events, "top ");
    kite->Destroy();
    Step(5s);
    Step(5s);
    events.clear();
    Step(5s);
    EXPECT_EQ(events, "");
    EXPECT_EQ(CountRunningTweens(), 0);
}

TEST_F(TweenTest, EndedTweensAreFreed) {
    auto captured = std::make_shared<int>();
    const std::weak_ptr<int> weakCaptured = captured;
    TweenValue(*kite, [] { return 0; }, [captured](int) {}, 3, {1s});
    captured.reset();
    EXPECT_FALSE(weakCaptured.expired());
    Step(1s);
    EXPECT_TRUE(weakCaptured.expired()) << "ended tweens must be freed";
}

TEST_F(TweenTest, LoopsRestartOrTurnBack) {
    Fly(10, {.length = 1s, .ease = Ease::Linear, .loops = 3, .backAndForth = true});
    std::vector<float> heights;
    for (int i = 0; i < 7; ++i) {
        Step(500ms);
        heights.push_back(kite->height);
    }
    EXPECT_EQ(heights, (std::vector<float>{5, 10, 5, 0, 5, 10, 10}));

    kite->height = 0;
    auto endless = Fly(10, {.length = 1s, .ease = Ease::Linear, .loops = Endless});
    Step(4250ms);
    EXPECT_FLOAT_EQ(kite->height, 2.5);
    EXPECT_TRUE(endless.IsRunning());
}

TEST_F(TweenTest, PausesWhileTheAppIsSuspendedUnlessOnRealTime) {
    Fly(10, {1s, Ease::Linear});
    float realTimeValue = 0;
    TweenValue(
        *kite, [] { return 0.f; }, [&](float now) { realTimeValue = now; }, 10.f,
        {.length = 10s, .ease = Ease::Linear, .onRealTime = true});
    Step(200ms);
    loop.AdvanceSuspended(2s);
    Step(100ms);
    EXPECT_FLOAT_EQ(kite->height, 3);
    EXPECT_FLOAT_EQ(realTimeValue, 2.3f);
}

TEST_F(TweenTest, AFailingSetterEndsOnlyItsOwnTween) {
    const LogRecorder log;
    TweenValue(*kite, [] { return 0; }, [](int) { throw DestroyedObjectError("the string broke"); }, 3, {1s});
    Fly(10, {1s});
    Step(1s);
    Step(1s);
    EXPECT_EQ(log.Count("the string broke"), 1);
    EXPECT_FLOAT_EQ(kite->height, 10);
}

TEST_F(TweenTest, WholeNumbersAreRounded) {
    TweenValue(*kite, [] { return 0; }, [this](int knots) { kite->knots = knots; }, 3, {1s, Ease::Linear});
    Step(600ms);
    EXPECT_EQ(kite->knots, 2);
}

TEST_F(TweenTest, ADelayedCallCanBeCancelled) {
    CallAfter(1s, [this] { events += "called "; });
    auto cancelled = CallAfter(1s, [this] { events += "cancelled "; });
    Step(500ms);
    cancelled.Stop();
    EXPECT_EQ(events, "");
    Step(500ms);
    EXPECT_EQ(events, "called ");
}

TEST_F(TweenTest, ASequenceRunsItsStepsInTheirTime) {
    auto sequence = TweenSequence()
                        .Then(Fly(10, {1s, Ease::Linear}))
                        .Then(CallAfter({}, [this] { events += "top "; }))
                        .Then(Fly(20, {}))
                        .Pause(1s)
                        .Then(Fly(0, {1s, Ease::Linear}))
                        .With(CallAfter(500ms, [this] { events += "halfway "; }))
                        .Start(2);
    const struct {
        float height;
        const char* events;
    } steps[] = {{5, ""},
                 {20, "top "},
                 {20, "top "},
                 {20, "top "},
                 {10, "top halfway "},
                 {0, "top halfway "},
                 {5, "top halfway "},
                 {20, "top halfway top "}};
    EXPECT_FLOAT_EQ(kite->height, 0) << "a step without duration also waits for the steps before it";
    for (const auto& step : steps) {
        Step(500ms);
        EXPECT_NEAR(kite->height, step.height, 1e-5);
        EXPECT_EQ(events, step.events);
    }
    sequence.Finish();
    EXPECT_FLOAT_EQ(kite->height, 0);
    EXPECT_EQ(events, "top halfway top halfway ");
}

TEST_F(TweenTest, AStepOfASequenceCanBeWaitedFor) {
    const Tween rise = Fly(10, {1s});
    TweenSequence().Pause(1s).Then(rise).Then(Fly(0, {5s})).Start();
    const Task<void> risen = rise.Ended();
    Step(1500ms);
    EXPECT_FALSE(risen.IsReady());
    Step(600ms);
    EXPECT_TRUE(risen.IsReady());
    EXPECT_TRUE(rise.Ended().IsReady()) << "the end can be awaited after the tween has ended";

    const Tween fall = Fly(0, {1s});
    Tween sequence = TweenSequence().Pause(1s).Then(fall).Start();
    const Task<void> fallen = fall.Ended();
    Step(500ms);
    sequence.Stop();
    EXPECT_TRUE(fallen.IsReady()) << "a step that will never run counts as ended";
}

TEST(CurveTest, EasesRunFromStartToEnd) {
    for (const char* name : {"linear", "in-sine", "out-quad", "in-out-cubic", "in-quart", "out-quint", "in-out-circ",
                             "out-back", "in-elastic", "in-out-elastic", "out-bounce", "0:0 .5:2 1:1"}) {
        SCOPED_TRACE(name);
        const auto curve = Curve::Parse(name);
        ASSERT_TRUE(curve);
        EXPECT_NEAR(curve->At(0), 0, 1e-9);
        EXPECT_NEAR(curve->At(1), 1, 1e-9);
        for (double t = 0; t < 1; t += .01) EXPECT_LT(std::abs(curve->At(t + .01) - curve->At(t)), .25) << "at " << t;
    }
    EXPECT_DOUBLE_EQ(ApplyEase(Ease::OutQuad, .5), .75);
    EXPECT_GT(ApplyEase(Ease::OutBack, .7), 1);
    for (const char* wrong : {"", "sideways", "0:0 1", "0:0 1:x", "0:0 1:1x"})
        EXPECT_FALSE(Curve::Parse(wrong)) << wrong;
}

TEST(PathTest, PathsAreFollowedAtConstantSpeed) {
    const std::vector<Vec2> points = {{0, 0}, {1, 0}, {1, 10}, {30, 10}};
    for (const auto shape : {Path::Shape::Straight, Path::Shape::Curved}) {
        const Path path(points, shape);
        EXPECT_EQ(path.At(0), points.front());
        EXPECT_EQ(path.At(1), points.back());
        for (double share = 0; share < .99; share += .01)
            EXPECT_NEAR((path.At(share + .01) - path.At(share)).Length(), path.Length() * .01f, path.Length() * .004f);
    }
    EXPECT_FLOAT_EQ(Path(points, Path::Shape::Straight).Length(), 40);
    EXPECT_EQ(Path({{3, 4}}).At(.5), (Vec2{3, 4}));
}

} // namespace platform
