#include "modes/duel_journey/JourneyRedirects.h"

namespace client {

using namespace std::chrono_literals;

TEST(JourneyRedirectsTest, RedirectsOnceADayAfterTwoDaysWithoutPlay) {
    const platform::Time now = platform::UnixEpoch + 20000 * 24h;
    game::Player player;
    const auto isRedirected = [&](int variant, JourneyRedirect trigger) {
        return ShouldRedirectToJourney(player, variant, trigger, now);
    };
    player.set_days_since_dj_unlocked(1);
    EXPECT_FALSE(isRedirected(3, JourneyRedirect::NextMatch)) << "no redirect on the first day after the unlock";
    player.set_days_since_dj_unlocked(5);
    EXPECT_TRUE(isRedirected(3, JourneyRedirect::NextMatch));
    EXPECT_FALSE(isRedirected(3, JourneyRedirect::Home));
    EXPECT_TRUE(isRedirected(2, JourneyRedirect::Home));
    *player.mutable_last_dj_nextmatch_redirect() = game::ToTimestamp(now - 23h);
    EXPECT_FALSE(isRedirected(3, JourneyRedirect::NextMatch));
    EXPECT_TRUE(isRedirected(2, JourneyRedirect::Home)) << "each kind of redirect has its own cooldown";
    *player.mutable_last_dj_play() = game::ToTimestamp(now - 47h);
    EXPECT_FALSE(isRedirected(2, JourneyRedirect::Home));
}

} // namespace client
