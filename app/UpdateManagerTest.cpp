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
        std::string* updates = nullptr;
        float period = 1;
        std::function<void()> onUpdate = [] {};

        void Update() override {
            *updates += name;
            onUpdate();
        }
        float UpdateFrequencySeconds() const override { return period; }
    };
    std::shared_ptr<Kettle> RegisterKettle(std::string name, float period = 1) {
        auto kettle = std::make_shared<Kettle>();
        kettle->name = std::move(name);
        kettle->updates = &updates;
        kettle->period = period;
        UpdateManager::Register(*kettle);
        return kettle;
    }
    std::string UpdatesAfter(platform::Seconds time) {
        updates.clear();
        engine.Step(time);
        return updates;
    }

    platform::Engine engine;
    std::string updates;
};

TEST_F(UpdateManagerTest, CallsEachOnceItsPeriodHasPassed) {
    const auto a = RegisterKettle("a"), b = RegisterKettle("b", .5);
    EXPECT_EQ(UpdatesAfter(750ms), "b");
    UpdateManager::Register(*b);
    EXPECT_EQ(UpdatesAfter(500ms), "a") << "exactly one period is not enough";
    EXPECT_EQ(UpdatesAfter(10s), "ab") << "missed periods are skipped";
    b->period = 0;
    EXPECT_EQ(UpdatesAfter(10ms), "b");
    UpdateManager::Deregister(*b);
    UpdateManager::Deregister(*b);
    EXPECT_EQ(UpdatesAfter(10s), "a");
}

TEST_F(UpdateManagerTest, UpdatesMayDeregisterOtherObjects) {
    const platform::LogRecorder log;
    const auto first = RegisterKettle("1"), failing = RegisterKettle("2"), taken = RegisterKettle("3");
    auto dropped = RegisterKettle("4");
    const auto last = RegisterKettle("5");
    first->onUpdate = [&] {
        UpdateManager::Deregister(*taken);
        dropped.reset();
    };
    failing->onUpdate = [] { throw std::runtime_error("boiled over"); };
    EXPECT_EQ(UpdatesAfter(2s), "125");
    EXPECT_EQ(log.Count("boiled over"), 1);
    EXPECT_EQ(UpdatesAfter(10ms), "2") << "an object whose update failed is updated again";
}

TEST_F(UpdateManagerTest, RestartDropsAllRegistrations) {
    const auto a = RegisterKettle("a");
    engine.Restart();
    engine.Step();
    const auto b = RegisterKettle("b");
    EXPECT_EQ(UpdatesAfter(2s), "b");
}

TEST_F(UpdateManagerTest, QueuedRoutinesRunInBatchesByPriority) {
    platform::Promise<> finished;
    const auto add = [&](char name, int priority) {
        EnumeratorQueue::StartEnumarator(
            [this, name, finished]() -> platform::Task<> {
                updates += name;
                return finished.Wait();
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
    EXPECT_EQ(UpdatesAfter(10ms), "a");
    finished.Resolve();
    EXPECT_EQ(UpdatesAfter(10ms), "bc");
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
