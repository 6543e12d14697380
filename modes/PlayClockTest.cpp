#include "modes/PlayClock.h"

#include <gtest/gtest.h>

namespace client {

TEST(PlayClockTest, StartAndStopAlternate) {
    std::string callbackLog;
    PlayClock clock([&] { callbackLog += "begin "; }, [&] { callbackLog += "end "; });
    clock.Stop(PlayClock::Pause); // the app is suspended before the board has appeared
    clock.Resume(PlayClock::NotShown);
    EXPECT_EQ(callbackLog, "");
    clock.Resume(PlayClock::Pause);
    {
        const PlayClock::ScopedStop dialog(clock, PlayClock::Dialog);
        clock.Stop(PlayClock::Pause);
        clock.Resume(PlayClock::Pause);
    }
    clock.Resume(PlayClock::Dialog);
    clock.Stop(PlayClock::NotShown);
    EXPECT_EQ(callbackLog, "begin end begin end ");
}

TEST(PlayClockTest, AStopMayOutliveItsClock) {
    int begun = 0;
    auto clock = std::make_unique<PlayClock>([&] { ++begun; }, [] {});
    auto stop = std::make_unique<PlayClock::ScopedStop>(*clock, PlayClock::NotShown);
    clock.reset();
    stop.reset();
    EXPECT_EQ(begun, 0);
}

} // namespace client
