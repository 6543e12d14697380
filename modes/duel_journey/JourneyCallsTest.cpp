#include "modes/duel_journey/JourneyCalls.h"

namespace client {

using namespace std::chrono_literals;

TEST(JourneyCallsTest, OnceADayForWhoHasStayedAwayForTwo) {
    const platform::Time now = platform::UnixEpoch + 20000 * 24h;
    game::Player player;
    const auto isCalled = [&](int variant, JourneyCall insteadOf) {
        return IsCalledToJourney(player, variant, insteadOf, now);
    };
    player.set_days_since_dj_unlocked(1);
    EXPECT_FALSE(isCalled(3, JourneyCall::NextMatch)) << "he has only just heard of it";
    player.set_days_since_dj_unlocked(5);
    EXPECT_TRUE(isCalled(3, JourneyCall::NextMatch));
    EXPECT_FALSE(isCalled(3, JourneyCall::Home));
    EXPECT_TRUE(isCalled(2, JourneyCall::Home));
    *player.mutable_last_dj_nextmatch_redirect() = game::ToTimestamp(now - 23h);
    EXPECT_FALSE(isCalled(3, JourneyCall::NextMatch));
    EXPECT_TRUE(isCalled(2, JourneyCall::Home)) << "each by itself";
    *player.mutable_last_dj_play() = game::ToTimestamp(now - 47h);
    EXPECT_FALSE(isCalled(2, JourneyCall::Home));
}

} // namespace client
