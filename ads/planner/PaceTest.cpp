#include "ads/planner/Pace.h"

#include "game/GameTest.h"
#include "platform/core/Dates.h"
#include "state/FeatureHooks.h"

namespace client {

using namespace std::chrono_literals;

class PaceTest : public RunningGameTest {
protected:
    PaceTest() { game::FeatureHooks::AreLessonsOff = false; }
    ~PaceTest() override { game::FeatureHooks::AreLessonsOff = true; }
    void See(Unasked kind, bool wasTaken = true) {
        NoteUnasked(kind, wasTaken);
        ComeToRest();
    }
};

TEST_F(PaceTest, OneThingComesAtATimeAndWhoSaysNoIsAskedLessOften) {
    EXPECT_TRUE(HasRoomFor(Unasked::Due));
    for (const auto kind : {Unasked::News, Unasked::Question, Unasked::Offer, Unasked::Help})
        EXPECT_FALSE(HasRoomFor(kind)) << "newcomers are spared";
    HavePlayed(30);
    EXPECT_TRUE(HasRoomFor(Unasked::News));
    See(Unasked::Due);
    EXPECT_TRUE(HasRoomFor(Unasked::Due));
    EXPECT_TRUE(HasRoomFor(Unasked::Help));
    for (const auto kind : {Unasked::News, Unasked::Question, Unasked::Offer}) EXPECT_FALSE(HasRoomFor(kind));
    driver.Wait(5min);
    EXPECT_TRUE(HasRoomFor(Unasked::News));
    See(Unasked::Offer, false);
    driver.Wait(16min);
    EXPECT_FALSE(HasRoomFor(Unasked::Offer));
    driver.Wait(15min);
    EXPECT_TRUE(HasRoomFor(Unasked::Offer));
}

/// What is his comes all the same, and the rest not a day late.
TEST_F(PaceTest, AClockThatWasAheadHoldsNothingBack) {
    HavePlayed(30);
    game::SetTimer(*GameState::Player, "AdTunSC_unasked",
                   std::int64_t(platform::ToUnixTime(GameTime::Now() + std::chrono::hours(48))));
    for (const auto kind : {Unasked::Due, Unasked::News, Unasked::Question}) EXPECT_TRUE(HasRoomFor(kind));
}

} // namespace client
