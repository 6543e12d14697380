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
    std::string events;
};

struct Worker : Object {
    explicit Worker(std::string* events) : events(events) {}
    std::string* events;

    struct Scope {
        std::string* events;
        const char* name;
        ~Scope() { *events += name; }
    };

    Task<int> Work(Promise<int> signal) {
        const Scope scope{events, "[inner]"};
        const int answer = co_await signal;
        *events += "told ";
        co_return answer * 2;
    }
    Task<int> WorkTwice(Promise<int> signal) {
        const Scope scope{events, "[outer]"};
        const int first = co_await Work(signal);
        co_return first + co_await Work(signal);
    }
    DetachedTask<int> Deliver(Promise<int> signal) {
        const Ref self(this);
        const int answer = co_await signal;
        *events += self ? "delivered " : "delivered without it ";
        co_return answer;
    }
    void Destroy() {
        MarkDestroyed();
        MainLoop::Get().DestroyEndedTasks();
    }
};

TEST_F(TaskTest, WaitingTasksResumeAfterResolveReturns) {
    Promise<int> signal;
    auto wait = [](Promise<int> answer, std::string* events) -> Task<void> {
        *events += std::to_string(co_await answer);
    };
    const auto first = wait(signal, &events), second = wait(signal, &events);
    EXPECT_TRUE(signal.Resolve(7));
    EXPECT_FALSE(signal.Resolve(8));
    events += "resolved ";
    loop.RunReady();
    EXPECT_EQ(events, "resolved 77");
    EXPECT_TRUE(wait(signal, &events).IsReady()) << "awaiting a resolved promise does not suspend";
}

TEST_F(TaskTest, CopiesAResultOnlyIfSeveralTasksShareIt) {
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

TEST_F(TaskTest, DestroyingTheOwnerEndsInnerTasksFirst) {
    auto worker = std::make_shared<Worker>(&events);
    const std::weak_ptr<Worker> weakWorker = worker;
    const Ref<Worker> ref(worker.get());
    Promise<int> signal;
    const auto awaitAndRecord = [](Task<int> task, std::string* events) -> Task<void> {
        *events += fmt::format("heard {} ", co_await task);
    };
    const auto working = worker->WorkTwice(signal);
    const auto recording = awaitAndRecord(working, &events);
    worker->Destroy();
    worker.reset();
    EXPECT_EQ(events, "[inner][outer]");
    EXPECT_TRUE(weakWorker.expired());
    EXPECT_THROW((void)ref->events, DestroyedObjectError);
    loop.RunReady();
    EXPECT_EQ(events, "[inner][outer]heard 0 ") << "a task that awaits the ended one continues with a default result";
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(events, "[inner][outer]heard 0 ");
}

TEST_F(TaskTest, DestroyingItsOwnerEndsATaskAtItsNextWait) {
    const auto worker = std::make_shared<Worker>(&events);
    Promise<int> signal;
    const auto task = [](Worker& worker, Promise<int> signal) -> Task<int> {
        worker.Destroy();
        *worker.events += "last words ";
        co_return co_await signal;
    }(*worker, signal);
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(events, "last words ");
    EXPECT_EQ(task.Result(), 0);
    EXPECT_EQ(worker->Work(signal).Result(), 0) << "a new task of a destroyed object ends at its first await";
}

TEST_F(TaskTest, DetachedTaskOutlivesItsObject) {
    auto worker = std::make_shared<Worker>(&events);
    Promise<int> signal;
    const auto delivery = worker->Deliver(signal);
    worker->Destroy();
    worker.reset();
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(events, "delivered without it ");
    EXPECT_EQ(delivery.Result(), 4);
}

TEST_F(TaskTest, CancelTasksEndsOnlyTheTasksSoFar) {
    const auto worker = std::make_shared<Worker>(&events), other = std::make_shared<Worker>(&events);
    Promise<int> signal;
    const auto cancelledTask = worker->Work(signal), tasksOfOther = other->Work(signal);
    Object* const owners[]{worker.get()};
    CancelTasks(owners);
    const auto newTask = worker->Work(signal);
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(cancelledTask.Result(), 0);
    EXPECT_EQ(tasksOfOther.Result(), 8);
    EXPECT_EQ(newTask.Result(), 8);
}

TEST_F(TaskTest, ExpectedResultOfATaskThatEndedEarlyIsNoSuccess) {
    const auto worker = std::make_shared<Worker>(&events);
    Promise<int> signal;
    const LogRecorder log;
    const auto read = [](Worker&, Promise<int> signal) -> Task<std::expected<int, std::string>> {
        co_return co_await signal;
    }(*worker, signal);
    worker->Destroy();
    EXPECT_THROW((void)read.Result(), DestroyedObjectError);
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(TaskTest, WaitsEndInTheFirstFrameAfterTheirTime) {
    auto wait = [](std::string* events) -> Task<void> {
        co_await Wait(100ms);
        *events += "a";
        co_await NextFrame();
        *events += "b";
        co_await EndOfFrame();
        *events += "c";
    };
    const auto whole = wait(&events);
    Step(60ms);
    EXPECT_EQ(events, "");
    Step(40ms);
    EXPECT_EQ(events, "a");
    Step(10ms);
    EXPECT_EQ(events, "abc");
    EXPECT_TRUE(whole.IsReady());
}

TEST_F(TaskTest, ShortWaitsEndBeforeLongerOnes) {
    const Task<void> waits[] = {Wait(300ms), Wait(100ms), Wait(200ms)};
    for (const char* ended : {"010", "011", "111"}) {
        Step(100ms);
        std::string finished;
        for (const auto& wait : waits) finished += wait.IsReady() ? '1' : '0';
        EXPECT_EQ(finished, ended);
    }
}

TEST_F(TaskTest, NextFrameNeverEndsInTheCurrentFrame) {
    loop.Advance(10ms);
    const auto frame = NextFrame(); // called before the timers of this frame run, as when the player taps a button
    loop.RunTimers();
    EXPECT_FALSE(frame.IsReady());
    Step(10ms);
    EXPECT_TRUE(frame.IsReady());
}

TEST_F(TaskTest, UnhandledErrorIsLoggedWithItsTasks) {
    const LogRecorder log;
    const auto failInNextFrame = []() -> Task<int> {
        co_await NextFrame();
        throw std::runtime_error("the kettle is cold");
    };
    const int line = __LINE__ + 1;
    const auto awaitTask = [](Task<int> task) -> Task<void> { co_await task; };
    WrapErrors(awaitTask(failInNextFrame()));
    Step(10ms);
    EXPECT_EQ(log.Count("the kettle is cold"), 1);
    EXPECT_EQ(log.Count(fmt::format("TaskTest.cpp:{})", line)), 1);

    const auto awaitAndCatch = [](Task<int> task) -> Task<void> {
        try {
            co_await task;
        } catch (const std::runtime_error&) {
        }
    };
    WrapErrors(awaitAndCatch(failInNextFrame()));
    Step(10ms);
    EXPECT_EQ(log.Count("the kettle is cold"), 1);
}

TEST_F(TaskTest, CancelAllWaitsDestroysTasksWithoutResumingThem) {
    auto worker = std::make_shared<Worker>(&events);
    const std::weak_ptr<Worker> weakWorker = worker;
    Promise<int> signal;
    WrapErrors(worker->Work(signal));
    worker.reset();
    EXPECT_FALSE(weakWorker.expired());
    loop.CancelAllWaits();
    EXPECT_TRUE(weakWorker.expired());
    EXPECT_EQ(loop.CountWaitingTasks(), 0);
    signal.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(events, "[inner]");
}

TEST_F(TaskTest, LateResultOfACancelledWaitResumesNoOtherTask) {
    const auto wait = [](Promise<int> signal, std::string* events) -> Task<void> {
        co_await signal;
        *events += "woken ";
    };
    Promise<int> cancelledSignal, openSignal;
    WrapErrors(wait(cancelledSignal, &events));
    loop.CancelAllWaits();
    WrapErrors(wait(openSignal, &events)); // probably reuses the memory of the cancelled wait
    cancelledSignal.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(events, "");
    openSignal.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(events, "woken ");
}

TEST_F(TaskTest, BackgroundWorkReturnsToTheMainThread) {
    const auto mainThread = std::this_thread::get_id();
    auto work = [](std::thread::id mainThread, std::string* events) -> Task<void> {
        const bool ranOnOtherThread =
            co_await InBackground([mainThread] { return std::this_thread::get_id() != mainThread; });
        *events += ranOnOtherThread && std::this_thread::get_id() == mainThread ? "back" : "lost";
    };
    const LogRecorder log;
    for (const char* expected : {"back", "backback"}) {
        WrapErrors(work(mainThread, &events));
        while (loop.HasBackgroundWork()) loop.RunReady();
        EXPECT_EQ(events, expected);
    }
    EXPECT_EQ(log.Count("Uncaught"), 0);
}

TEST_F(TaskTest, AllOfWaitsForAllTasksEvenIfOneFails) {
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

TEST_F(TaskTest, EndsWithinReportsTimeouts) {
    Promise<int> quick, never;
    const auto inTime = EndsWithin(quick.Wait(), 50ms), late = EndsWithin(never.Wait(), 50ms);
    quick.Resolve(1);
    Step(60ms);
    EXPECT_TRUE(inTime.Result());
    EXPECT_FALSE(late.Result());
    EXPECT_EQ(loop.CountWaitingTasks(), 0) << "no task still waits after the timeout";
}

} // namespace platform
