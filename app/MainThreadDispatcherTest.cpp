#include "app/MainThreadDispatcher.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

TEST(MainThreadDispatcherTest, DoesWhatOtherThreadsLeaveAtItsMoment) {
    platform::Engine engine;
    engine.Step();
    std::string story;
    const auto add = [&story](char letter) { return [&story, letter] { story += letter; }; };
    std::thread([&] {
        MainThreadDispatcher::executeInFixedStep(add('f'));
        MainThreadDispatcher::executeInLateFrame(add('l'));
        MainThreadDispatcher::executeInUpdate(add('u'));
        MainThreadDispatcher::executeInUpdate([&, more = add('n')] {
            story += 'v';
            MainThreadDispatcher::executeInUpdate(more);
        });
    }).join();
    EXPECT_EQ(story, "");
    engine.Step(platform::Seconds(.001));
    EXPECT_EQ(story, "uvl");
    engine.Step(platform::Seconds(.03));
    EXPECT_EQ(story, "uvlnf");
    EXPECT_THROW(MainThreadDispatcher::executeInUpdate(nullptr), std::invalid_argument);
}

} // namespace client
