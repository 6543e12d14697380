#include "modes/EventVideos.h"

#include "platform/core/Dates.h"

#include <gtest/gtest.h>

namespace game {

TEST(EventVideosTest, ThereAreSoManyOnEachOfThePlayersDays) {
    using namespace std::chrono_literals;
    CollectionEventState state;
    for (const int day : {2, 3, 4}) {
        SCOPED_TRACE(day);
        const Time midnight = MomentOfLocalTime(platform::StartOf(std::chrono::year(2031) / 1 / day)),
                   now = midnight - 2h;
        for (int video = 0; video < 3; ++video) {
            EXPECT_FALSE(EventVideosRestUntil(state, 3, now));
            CountEventVideo(state, now);
        }
        EXPECT_EQ(EventVideosRestUntil(state, 3, now), midnight);
    }
}

} // namespace game
