#include "app/MainThreadDispatcher.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

TEST(MainThreadDispatcherTest, RunsActionsOfOtherThreadsInTheirPhase) {
    platform::Engine engine;
    engine.Step();
    std::string calls;
    const auto add = [&calls](char letter) { return [&calls, letter] { calls += letter; }; };
    std::thread([&] {
        MainThreadDispatcher::executeInFixedStep(add('f'));
        MainThreadDispatcher::executeInLateFrame(add('l'));
        MainThreadDispatcher::executeInUpdate(add('u'));
        MainThreadDispatcher::executeInUpdate([&, nested = add('n')] {
            calls += 'v';
            MainThreadDispatcher::executeInUpdate(nested);
        });
    }).join();
    EXPECT_EQ(calls, "");
    engine.Step(platform::Seconds(.001));
    EXPECT_EQ(calls, "uvl");
    engine.Step(platform::Seconds(.03));
    EXPECT_EQ(calls, "uvlnf");
    EXPECT_THROW(MainThreadDispatcher::executeInUpdate(nullptr), std::invalid_argument);
}

} // namespace client
