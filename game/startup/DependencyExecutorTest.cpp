#include "game/startup/DependencyExecutor.h"

#include <gtest/gtest.h>

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

std::string executedSteps;

/// A step that ends when the test completes it, or immediately if `completesAtOnce` is set.
struct TestStep : BaseDependencyAction {
    Task<void> Execute() override {
        executedSteps += Name() + " ";
        if (completesAtOnce) OnComplete();
        co_return;
    }
    bool completesAtOnce = false;
};
struct Wash : TestStep {};
struct Peel : TestStep {};
struct Cook : TestStep {
    std::vector<std::type_index> GetDependencies() const override { return After<Wash, Peel>(); }
};
struct Burn : TestStep {
    Task<void> Execute() override {
        throw std::runtime_error("the pan is on fire");
        co_return;
    }
};
struct WaitForBurn : TestStep {
    std::vector<std::type_index> GetDependencies() const override { return After<Burn>(); }
};

} // namespace

class DependencyExecutorTest : public testing::Test {
protected:
    ~DependencyExecutorTest() override { loop.CancelAllWaits(); }

    template <class T> std::shared_ptr<T> Add() {
        auto step = std::make_shared<T>();
        executor->AddDependency(step);
        return step;
    }
    void Frame(platform::Seconds time = 10ms) {
        loop.Advance(time);
        executor->Update();
        loop.RunReady();
        loop.RunTimers();
    }

    platform::MainLoop& loop = platform::MainLoop::Get();
    std::shared_ptr<ParallelDependencyExecutor> executor = std::make_shared<ParallelDependencyExecutor>();
};

TEST_F(DependencyExecutorTest, StepsBeginInOrderAsSoonAsTheyCan) {
    executedSteps.clear();
    const auto cook = Add<Cook>();
    const auto wash = Add<Wash>();
    const auto peel = Add<Peel>();
    const auto run = executor->Execute();
    Frame();
    EXPECT_EQ(executedSteps, "Wash ") << "one step starts in each frame";
    Frame();
    EXPECT_EQ(executedSteps, "Wash Peel ");
    peel->OnComplete();
    Frame();
    EXPECT_EQ(executedSteps, "Wash Peel ");
    wash->OnComplete();
    Frame();
    EXPECT_EQ(executedSteps, "Wash Peel Cook ");
    EXPECT_FALSE(run.IsReady());
    cook->OnComplete();
    ASSERT_TRUE(run.IsReady());
    EXPECT_TRUE(run.Result()->ExecutionSucceeded);
    EXPECT_EQ(run.Result()->PercentageComplete(), 1);
    cook->OnFailed("too salty", PanicSolution::Restart);
    EXPECT_TRUE(run.Result()->ExecutionSucceeded) << "a failure after completion changes nothing";
}

TEST_F(DependencyExecutorTest, TheFirstFailureEndsTheRun) {
    Add<Wash>();
    Add<Burn>();
    Add<Peel>();
    const auto run = executor->Execute();
    Frame();
    Frame();
    ASSERT_TRUE(run.IsReady());
    EXPECT_EQ(run.Result()->Failure.message, "the pan is on fire");
    EXPECT_EQ(run.Result()->Failure.solution, PanicSolution::Restart);
}

TEST_F(DependencyExecutorTest, AStepThatTakesTooLongFails) {
    Add<Wash>();
    const auto run = executor->Execute();
    Frame();
    loop.AdvanceSuspended(1h); // simulates a suspension of one hour
    Frame(30s);
    EXPECT_FALSE(run.IsReady());
    Frame(1ms);
    ASSERT_TRUE(run.IsReady());
    EXPECT_EQ(run.Result()->Failure.message, "Wash_name timed out");
}

TEST_F(DependencyExecutorTest, AStepWithAMissingDependencyThrows) {
    Add<WaitForBurn>();
    const auto run = executor->Execute();
    EXPECT_THROW(Frame(), std::logic_error);
    Frame();
    EXPECT_FALSE(run.IsReady());
}

TEST_F(DependencyExecutorTest, TheFakeRunCanBeCutShort) {
    executedSteps.clear();
    const auto fake = std::make_shared<FakeDependencyExecutor>();
    executor = fake;
    Add<Wash>();
    Add<Peel>();
    Add<Cook>();
    const auto run = executor->Execute();
    Frame();
    Frame(60ms);
    EXPECT_FALSE(run.IsReady());
    WrapErrors(fake->EndFakeLoad(200ms));
    Frame(200ms);
    Frame(0ms);
    ASSERT_TRUE(run.IsReady());
    EXPECT_EQ(run.Result()->SuccessfulActions.size(), 3);
    EXPECT_EQ(executedSteps, "");
}

} // namespace client
