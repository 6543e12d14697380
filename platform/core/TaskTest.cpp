#include "platform/core/Task.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

class TaskTest : public testing::Test {
protected:
    ~TaskTest() override { loop.CancelAllWaits(); }
    void Step(Seconds delta) {
        loop.Advance(delta);
        loop.RunTimers();
        loop.RunReady();
        loop.RunEndOfFrame();
    }

    MainLoop& loop = MainLoop::Get();
    std::string story;
};

struct Worker : Object {
    explicit Worker(std::string* story) : story(story) {}
    std::string* story;

    struct Scope {
        std::string* story;
        const char* name;
        ~Scope() { *story += name; }
    };

    Task<int> Work(Promise<int> signal) {
        const Scope scope{story, "[inner]"};
        const int answer = co_await signal;
        *story += "told ";
        co_return answer * 2;
    }
    Task<int> WorkTwice(Promise<int> signal) {
        const Scope scope{story, "[outer]"};
        const int first = co_await Work(signal);
        co_return first + co_await Work(signal);
    }
    DetachedTask<int> Deliver(Promise<int> signal) {
        const Ref self(this);
        const int answer = co_await signal;
        *story += self ? "delivered " : "delivered without it ";
        co_return answer;
    }
    void Destroy() {
        MarkDestroyed();
        MainLoop::Get().DestroyEndedTasks();
    }
};

TEST_F(TaskTest, WhoWaitsGoesOnAfterTheResolverHasReturned) {
    Promise<int> signal;
    auto wait = [](Promise<int> answer, std::string* story) -> Task<void> {
        *story += std::to_string(co_await answer);
    };
    const auto first = wait(signal, &story), second = wait(signal, &story);
    EXPECT_TRUE(signal.Resolve(7));
    EXPECT_FALSE(signal.Resolve(8));
    story += "resolved ";
    loop.RunReady();
    EXPECT_EQ(story, "resolved 77");
    EXPECT_TRUE(wait(signal, &story).IsReady()) << "awaiting a resolved promise does not suspend";
}

TEST_F(TaskTest, ALongAnswerIsCopiedOnlyWhereOthersHoldIt) {
    struct Answer {
        Answer() = default;
        Answer(const Answer& other) : copies(other.copies + 1) {}
        Answer(Answer&&) = default;
        int copies = 0;
    };
    const auto ask = []() -> Task<Answer> {
        co_await NextFrame();
        co_return Answer();
    };
    const auto passOn = [](auto ask) -> Task<Answer> { co_return co_await ask(); };
    int alone = -1, shared = -1;
    WrapErrors([](auto ask, auto passOn, int* alone, int* shared) -> Task<void> {
        *alone = (co_await passOn(ask)).copies;
        const auto held = passOn(ask);
        *shared = (co_await held).copies + (co_await held).copies;
    }(ask, passOn, &alone, &shared));
    for (int frame = 0; frame < 9; ++frame) Step(16ms);
    EXPECT_EQ(alone, 0);
    EXPECT_EQ(shared, 2);
}

TEST_F(TaskTest, EndsWithItsObjectFromTheInsideOut) {
    auto worker = std::make_shared<Worker>(&story);
    const std::weak_ptr<Worker> life = worker;
    const Ref<Worker> ref(worker.get());
    Promise<int> signal;
    const auto listen = [](Task<int> tale, std::string* story) -> Task<void> {
        *story += fmt::format("heard {} ", co_await tale);
    };
    const auto working = worker->WorkTwice(signal);
    const auto listening = listen(working, &story);
    worker->Destroy();
    worker.reset();
    EXPECT_EQ(story, "[inner][outer]");
    EXPECT_TRUE(life.expired());
    EXPECT_THROW((void)ref->story, DestroyedObjectError);
    loop.RunReady();
    EXPECT_EQ(story, "[inner][outer]heard 0 ") << "a task that awaits the ended one continues with a default result";
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(story, "[inner][outer]heard 0 ");
}

TEST_F(TaskTest, EndsWhereItWaitsNextWhenItsObjectGoesWhileItRuns) {
    const auto worker = std::make_shared<Worker>(&story);
    Promise<int> signal;
    const auto whole = [](Worker& worker, Promise<int> signal) -> Task<int> {
        worker.Destroy();
        *worker.story += "last words ";
        co_return co_await signal;
    }(*worker, signal);
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(story, "last words ");
    EXPECT_EQ(whole.Result(), 0);
    EXPECT_EQ(worker->Work(signal).Result(), 0) << "a new task of a destroyed object ends at its first await";
}

TEST_F(TaskTest, AnErrandOutlivesItsObject) {
    auto worker = std::make_shared<Worker>(&story);
    Promise<int> signal;
    const auto errand = worker->Deliver(signal);
    worker->Destroy();
    worker.reset();
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(story, "delivered without it ");
    EXPECT_EQ(errand.Result(), 4);
}

TEST_F(TaskTest, EndTasksMakesRoomForNewOnes) {
    const auto worker = std::make_shared<Worker>(&story), other = std::make_shared<Worker>(&story);
    Promise<int> signal;
    const auto old = worker->Work(signal), others = other->Work(signal);
    Object* const owners[]{worker.get()};
    CancelTasks(owners);
    const auto next = worker->Work(signal);
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(old.Result(), 0);
    EXPECT_EQ(others.Result(), 8);
    EXPECT_EQ(next.Result(), 8);
}

TEST_F(TaskTest, AnAnswerThatEndedEarlyIsNoSuccess) {
    const auto worker = std::make_shared<Worker>(&story);
    Promise<int> signal;
    const LogRecorder log;
    const auto read = [](Worker&, Promise<int> signal) -> Task<std::expected<int, std::string>> {
        co_return co_await signal;
    }(*worker, signal);
    worker->Destroy();
    EXPECT_THROW((void)read.Result(), DestroyedObjectError);
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(TaskTest, WaitsEndInTheFirstFrameAtTheirTime) {
    auto wait = [](std::string* story) -> Task<void> {
        co_await Wait(100ms);
        *story += "a";
        co_await NextFrame();
        *story += "b";
        co_await EndOfFrame();
        *story += "c";
    };
    const auto whole = wait(&story);
    Step(60ms);
    EXPECT_EQ(story, "");
    Step(40ms);
    EXPECT_EQ(story, "a");
    Step(10ms);
    EXPECT_EQ(story, "abc");
    EXPECT_TRUE(whole.IsReady());
}

TEST_F(TaskTest, AShortWaitNeedsNoLongOneToEnd) {
    const Task<void> waits[] = {Wait(300ms), Wait(100ms), Wait(200ms)};
    for (const char* ended : {"010", "011", "111"}) {
        Step(100ms);
        std::string now;
        for (const auto& wait : waits) now += wait.IsReady() ? '1' : '0';
        EXPECT_EQ(now, ended);
    }
}

TEST_F(TaskTest, TheNextFrameIsNeverThisOne) {
    loop.Advance(10ms);
    const auto frame = NextFrame(); // called before the timers of this frame run, as when the player taps a button
    loop.RunTimers();
    EXPECT_FALSE(frame.IsReady());
    Step(10ms);
    EXPECT_TRUE(frame.IsReady());
}

TEST_F(TaskTest, AFailureNobodyHandlesIsLoggedWithItsTasks) {
    const LogRecorder log;
    const auto boil = []() -> Task<int> {
        co_await NextFrame();
        throw std::runtime_error("the kettle is cold");
    };
    const int line = __LINE__ + 1;
    const auto brew = [](Task<int> water) -> Task<void> { co_await water; };
    WrapErrors(brew(boil()));
    Step(10ms);
    EXPECT_EQ(log.Count("the kettle is cold"), 1);
    EXPECT_EQ(log.Count(fmt::format("TaskTest.cpp:{})", line)), 1);

    const auto handle = [](Task<int> water) -> Task<void> {
        try {
            co_await water;
        } catch (const std::runtime_error&) {
        }
    };
    WrapErrors(handle(boil()));
    Step(10ms);
    EXPECT_EQ(log.Count("the kettle is cold"), 1);
}

TEST_F(TaskTest, EndingAllWaitsRunsNothingThatComesAfterThem) {
    auto worker = std::make_shared<Worker>(&story);
    const std::weak_ptr<Worker> life = worker;
    Promise<int> signal;
    WrapErrors(worker->Work(signal));
    worker.reset();
    EXPECT_FALSE(life.expired());
    loop.CancelAllWaits();
    EXPECT_TRUE(life.expired());
    EXPECT_EQ(loop.OpenWaits(), 0);
    signal.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(story, "[inner]");
}

TEST_F(TaskTest, AnAnswerAfterTheEndOfAllWaitsWakesNobodyElse) {
    const auto wait = [](Promise<int> signal, std::string* story) -> Task<void> {
        co_await signal;
        *story += "woken ";
    };
    Promise<int> late, open;
    WrapErrors(wait(late, &story));
    loop.CancelAllWaits();
    WrapErrors(wait(open, &story)); // probably reuses the memory of the wait that was ended
    late.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(story, "");
    open.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(story, "woken ");
}

TEST_F(TaskTest, BackgroundWorkEndsOnThisThread) {
    const auto main = std::this_thread::get_id();
    auto work = [](std::thread::id main, std::string* story) -> Task<void> {
        const bool elsewhere = co_await InBackground([main] { return std::this_thread::get_id() != main; });
        *story += elsewhere && std::this_thread::get_id() == main ? "back" : "lost";
    };
    const LogRecorder log;
    for (const char* expected : {"back", "backback"}) {
        WrapErrors(work(main, &story));
        while (loop.HasBackgroundWork()) loop.RunReady();
        EXPECT_EQ(story, expected);
    }
    EXPECT_EQ(log.Count("Uncaught"), 0);
}

TEST_F(TaskTest, AllHaveEndedWhenOneFails) {
    Promise<int> broken, slow;
    const auto all = AllOf(std::vector{broken.Wait(), slow.Wait()});
    broken.Fail(std::make_exception_ptr(std::runtime_error("the kettle is cold")));
    loop.RunReady();
    EXPECT_FALSE(all.IsReady());
    slow.Resolve(1);
    loop.RunReady();
    ASSERT_TRUE(all.IsReady());
    EXPECT_ANY_THROW((void)all.Result());
}

TEST_F(TaskTest, SaysWhetherATaskEndedInTime) {
    Promise<int> quick, never;
    const auto inTime = EndsWithin(quick.Wait(), 50ms), late = EndsWithin(never.Wait(), 50ms);
    quick.Resolve(1);
    Step(60ms);
    EXPECT_TRUE(inTime.Result());
    EXPECT_FALSE(late.Result());
    EXPECT_EQ(loop.OpenWaits(), 0) << "no task still waits after the timeout";
}

} // namespace platform
