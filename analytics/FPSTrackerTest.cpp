#include "analytics/FPSTracker.h"
#include "platform/core/Log.h"

#include <gtest/gtest.h>

namespace client {

TEST(FPSTrackerTest, ReportsTheAverageAndTheWorstOfEachMinute) {
    const platform::LogRecorder log;
    FPSTracker tracker;
    const auto run = [&](int framesPerSecond, int seconds) {
        for (int i = 0; i < framesPerSecond * seconds; ++i) {
            tracker.Update();
            platform::MainLoop::Get().Advance(platform::Seconds(1. / framesPerSecond));
        }
    };
    run(64, 50);
    run(16, 10);
    EXPECT_FALSE(tracker.MinuteFPSAverage);
    run(64, 1);
    ASSERT_TRUE(tracker.MinuteFPSAverage);
    EXPECT_NEAR(*tracker.MinuteFPSMin, 16, .1);
    EXPECT_NEAR(*tracker.MinuteFPSAverage, 56, 2);
    EXPECT_EQ(log.Count("FPS Report. Average: "), 1);
    run(64, 58);
    EXPECT_EQ(log.Count("FPS Report. Average: "), 1);
    run(64, 4);
    EXPECT_NEAR(*tracker.MinuteFPSMin, 64, .1) << "the minimum is reset every minute";
}

} // namespace client
