#include "platform/core/Task.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

class TaskTest : public testing::Test {
protected:
    ~TaskTest() override { loop.EndAllWaits(); }
    void Step(Seconds delta) {
        loop.Advance(delta);
        loop.RunDue();
        loop.RunReady();
        loop.RunEndOfFrame();
    }

    MainLoop& loop = MainLoop::Get();
    std::string story;
};

struct Teller : Object {
    std::string name = "teller";
    std::string* story = nullptr;

    Task<int> Tell(Promise<int> signal) {
        const Ref self(this);
        const int answer = co_await signal;
        *story += self ? name + " alive" : name + " gone"; // the memory stays either way
        co_return answer * 2;
    }
    void Destroy() { MarkDestroyed(); }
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
    EXPECT_TRUE(wait(signal, &story).IsReady()) << "waiting for what has ended does not pause";
}

TEST_F(TaskTest, KeepsItsObjectInMemoryAfterItWasDestroyed) {
    auto teller = std::make_shared<Teller>();
    teller->story = &story;
    const Ref<Teller> ref(teller.get());
    Promise<int> signal;
    const auto told = teller->Tell(signal);
    teller->Destroy();
    teller.reset();
    EXPECT_FALSE(ref);
    EXPECT_THROW((void)ref->name, GoneError);
    signal.Resolve(4);
    loop.RunReady();
    EXPECT_EQ(story, "teller gone");
    EXPECT_EQ(told.Result(), 8);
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

TEST_F(TaskTest, TheNextFrameIsNeverThisOne) {
    loop.Advance(10ms);
    const auto frame = NextFrame(); // as a tap does, before the due calls of its frame
    loop.RunDue();
    EXPECT_FALSE(frame.IsReady());
    Step(10ms);
    EXPECT_TRUE(frame.IsReady());
}

TEST_F(TaskTest, AFailureNobodyAwaitsIsLogged) {
    const LogRecorder log;
    WrapErrors([]() -> Task<int> {
        co_await NextFrame();
        throw std::runtime_error("the kettle is cold");
    }());
    Step(10ms);
    EXPECT_EQ(log.Count("the kettle is cold"), 1);
}

TEST_F(TaskTest, EndingAllWaitsRunsNothingThatComesAfterThem) {
    auto teller = std::make_shared<Teller>();
    teller->story = &story;
    const std::weak_ptr<Teller> life = teller;
    Promise<int> signal;
    WrapErrors(teller->Tell(signal));
    teller.reset();
    EXPECT_FALSE(life.expired());
    loop.EndAllWaits();
    EXPECT_TRUE(life.expired());
    EXPECT_EQ(loop.OpenWaits(), 0);
    signal.Resolve(1);
    loop.RunReady();
    EXPECT_EQ(story, "");
}

TEST_F(TaskTest, AnAnswerAfterTheEndOfAllWaitsWakesNobodyElse) {
    const auto wait = [](Promise<int> signal, std::string* story) -> Task<void> {
        co_await signal;
        *story += "woken ";
    };
    Promise<int> late, open;
    WrapErrors(wait(late, &story));
    loop.EndAllWaits();
    WrapErrors(wait(open, &story)); // most likely in the memory of the one before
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
    WrapErrors(work(main, &story));
    while (loop.IsBusyElsewhere()) loop.RunReady();
    EXPECT_EQ(story, "back");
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
}

} // namespace platform
