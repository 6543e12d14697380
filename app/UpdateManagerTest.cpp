#include "app/UpdateManager.h"
#include "app/util/TaskExtensions.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;

class UpdateManagerTest : public testing::Test {
protected:
    struct Kettle : IUpdateable {
        std::string name;
        std::string* story = nullptr;
        float period = 1;
        std::function<void()> also = [] {};

        void Update() override {
            *story += name;
            also();
        }
        float UpdateFrequencySeconds() const override { return period; }
    };
    std::shared_ptr<Kettle> Put(std::string name, float period = 1) {
        auto kettle = std::make_shared<Kettle>();
        kettle->name = std::move(name);
        kettle->story = &story;
        kettle->period = period;
        UpdateManager::Register(*kettle);
        return kettle;
    }
    std::string After(platform::Seconds time) {
        story.clear();
        engine.Step(time);
        return story;
    }

    platform::Engine engine;
    std::string story;
};

TEST_F(UpdateManagerTest, CallsEachOnceItsPeriodHasPassed) {
    const auto a = Put("a"), b = Put("b", .5);
    EXPECT_EQ(After(750ms), "b");
    UpdateManager::Register(*b);
    EXPECT_EQ(After(500ms), "a") << "exactly one period is not enough";
    EXPECT_EQ(After(10s), "ab") << "missed periods are skipped";
    b->period = 0;
    EXPECT_EQ(After(10ms), "b");
    UpdateManager::Deregister(*b);
    UpdateManager::Deregister(*b);
    EXPECT_EQ(After(10s), "a");
}

TEST_F(UpdateManagerTest, WhatAnUpdateDoesToOthersCountsAtOnce) {
    const platform::LogRecorder log;
    const auto first = Put("1"), failing = Put("2"), taken = Put("3");
    auto dropped = Put("4");
    const auto last = Put("5");
    first->also = [&] {
        UpdateManager::Deregister(*taken);
        dropped.reset();
    };
    failing->also = [] { throw std::runtime_error("boiled over"); };
    EXPECT_EQ(After(2s), "125");
    EXPECT_EQ(log.Count("boiled over"), 1);
    EXPECT_EQ(After(10ms), "2") << "an object whose update failed is updated again";
}

TEST_F(UpdateManagerTest, ARestartForgetsAll) {
    const auto a = Put("a");
    engine.Restart();
    engine.Step();
    const auto b = Put("b");
    EXPECT_EQ(After(2s), "b");
}

TEST_F(UpdateManagerTest, QueuedRoutinesRunInBatchesByPriority) {
    platform::Promise<> boiling;
    const auto add = [&](char name, int priority) {
        EnumeratorQueue::StartEnumarator(
            [this, name, boiling]() -> platform::Task<> {
                story += name;
                return boiling.Wait();
            },
            priority);
    };
    const platform::LogRecorder log;
    EnumeratorQueue::StartEnumarator(
        []() -> platform::Task<> {
            throw std::runtime_error("boiled over");
            co_return;
        },
        1);
    add('b', 5), add('a', 1), add('c', 5);
    EXPECT_EQ(After(10ms), "a");
    boiling.Resolve();
    EXPECT_EQ(After(10ms), "bc");
    EXPECT_EQ(log.Count("boiled over"), 1);
}

TEST_F(UpdateManagerTest, OnlyAPendingPromiseCanBeCancelled) {
    std::optional<platform::Promise<bool>> answer;
    EXPECT_FALSE(SafeCancelTask(answer));
    answer.emplace();
    const auto task = answer->Wait();
    EXPECT_TRUE(SafeCancelTask(answer));
    EXPECT_FALSE(SafeCancelTask(answer));
    EXPECT_THROW(task.Result(), TaskCancelled);
}

} // namespace client
