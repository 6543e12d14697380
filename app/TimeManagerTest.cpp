#include "app/TimeManager.h"

#include "app/GameConstants.h"
#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "platform/core/TestTimeZone.h"
#include "platform/devices/Devices.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

using namespace std::chrono;
using platform::StartOf;

namespace client {

class TimeManagerTest : public testing::Test {
protected:
    TimeManagerTest() {
        platform::Devices::Use({.profile = folder.Path()});
        EXPECT_TRUE(time.Synchronize("1700000000123456789"));
    }
    ~TimeManagerTest() override { platform::Devices::Use({}); }

    TempFolder folder;
    const Time start = StartOf(2023y / 11 / 14) + 22h + 13min + 20s + TimeSpan(1'234'567);
    TimeManager time;
};

TEST_F(TimeManagerTest, AdvancesFromTheServersTimeWithTheEnginesClock) {
    EXPECT_EQ(time.GameTime(), start);
    platform::MainLoop::Get().Advance(1500ms);
    EXPECT_EQ(time.GameTime(), start) << "the time is constant within a frame";
    time.Update();
    EXPECT_EQ(time.GameTime(), start + 1500ms);
    platform::MainLoop::Get().AdvanceSuspended(1h);
    time.Update();
    EXPECT_EQ(time.GameTime(), start + 1h + 1500ms) << "the time continues while the game is suspended";
}

TEST_F(TimeManagerTest, UsesTheDevicesClockUntilSynchronized) {
    TimeManager fresh;
    EXPECT_FALSE(fresh.Synchronize("12:30"));
    EXPECT_FALSE(fresh.HasBeenSynchronized());
    const Time before = platform::UtcClock::now();
    fresh.Update();
    EXPECT_GE(fresh.GameTime(), before);
    EXPECT_LE(fresh.GameTime(), platform::UtcClock::now());
}

TEST_F(TimeManagerTest, StoresTheOffsetInWholeSeconds) {
    const game::TestHook developer(GameConstants::IsReleaseBuild, false);
    time.SetTimeOffset(-3'600'700ms);
    EXPECT_EQ(time.GameTime(), start - 3600s);
    time.SetTimeOffset(90'700ms);
    EXPECT_EQ(time.GameTime(), start + 90s);
    EXPECT_EQ(time.GetGameTime(false), start);

    platform::Devices::Use({.profile = folder.Path()});
    TimeManager restarted;
    EXPECT_EQ(restarted.TimeOffset(), 90s) << "the stored offset is loaded before the first synchronisation";
    ASSERT_TRUE(restarted.Synchronize("1700000000123456789"));
    EXPECT_EQ(restarted.GameTime(), start + 90s);

    GameConstants::IsReleaseBuild = true;
    restarted.LoadTimeOffset();
    EXPECT_EQ(restarted.GameTime(), start) << "release builds ignore the offset";
}

TEST_F(TimeManagerTest, LocalTimeFollowsTheDevicesTimeZone) {
    const platform::TestTimeZone timeZone("Asia/Tokyo");
    ServiceLocator::Time = std::make_shared<TimeManager>();
    EXPECT_EQ(GameTime::NowLocal(), GameTime::Now() + 9h);
    ServiceLocator::Time = nullptr;
}

} // namespace client
