#include "app/GameState.h"
#include "game/GameTest.h"
#include "platform/core/TestTimeZone.h"
#include "progression/session/SessionCommands.h"
#include "progression/session/SessionManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"

namespace client {

using namespace std::chrono_literals;
using game::ToTime;
using platform::UtcClock;

class SessionTest : public RunningGameTest {
protected:
    game::Player& Player() { return GameState::Player->record; }
    /// Simulates that the player has played for this time, by moving the start of the session back.
    void PlayFor(platform::TimeSpan time) {
        *Player().mutable_session_time() = game::ToTimestamp(UtcClock::now() - time);
    }
    void Run(game::PlayerCommand command) {
        const auto result = Enqueue(std::move(command));
        engine->Step();
        EXPECT_TRUE(result.Result().successful());
    }
};

TEST_F(SessionTest, SavesPlayedTimeOnceAMinuteAndOnLeaving) {
    EXPECT_EQ(Player().session_count(), 1) << "starting the game opens the first session";
    PlayFor(800ms);
    engine->Step(50s);
    EXPECT_EQ(Player().session_seconds(), 0);
    engine->Step(11s);
    engine->Step();
    EXPECT_EQ(Player().session_seconds(), 61);
    EXPECT_LT(SessionManager::SessionDuration(), 5s);

    PlayFor(45s);
    engine->Pause();
    EXPECT_EQ(Player().daily_session_seconds(), 106);
    PlayFor(1h);
    engine->Resume(1h / 10);
    EXPECT_EQ(Player().session_count(), 2);
    EXPECT_EQ(Player().session_seconds(), 106) << "time in the background does not count";
}

TEST_F(SessionTest, TheStartPreparesTheTutorial) {
    (*Player().mutable_experiment_overrides())["randomized_ftue_levels_01"] = 0;
    engine->Pause(); // going to the background saves the player's record
    Start();
    EXPECT_EQ(Player().ftue_levels_size(), 3) << "the player gets a random order of the tutorial levels";
    driver.Tap("PlayButton");
    RunUntilIdle();
    EXPECT_EQ(Player().ftue_levels_size(), 2) << "a level is removed from the list when it starts";
    Player().set_turns_completed(31);
    (*Player().mutable_counters())[game::Counter_MatchesStarted] = 11;
    engine->Pause(); // going to the background saves the player's record
    Start();
    EXPECT_EQ(game::GetFlag(Player(), game::Flag_FTUEComplete, -1), 1)
        << "the tutorial is complete for a player with this many turns and matches";
}

TEST_F(SessionTest, AClockSetBackAddsNoPlayedTime) {
    PlayFor(-1h);
    Run(game::CreateBankSessionTimeCommand());
    EXPECT_EQ(Player().session_seconds(), 0);
    EXPECT_EQ(SessionManager::SessionDuration(), 0s);
}

TEST_F(SessionTest, ReturningTheNextDayStartsANewDay) {
    const int today = Player().dau_date(), days = Player().dau_count();
    ComeBackAfter(24h);
    EXPECT_EQ(Player().dau_date(), today + 1);
    EXPECT_EQ(Player().dau_count(), days + 1);
    const platform::TestTimeZone tokyo("Asia/Tokyo");
    ComeBackAfter(1min);
    EXPECT_EQ(Player().utc_offset_seconds(), 9 * 60 * 60) << "the player's days follow the new time zone";
}

TEST_F(SessionTest, ANewDayBeginsWhileTheGameStaysOpen) {
    const int today = Player().dau_date();
    Player().set_daily_coin_count(50);
    engine->Step(24h);
    engine->Step(61s);
    engine->Step();
    EXPECT_EQ(Player().dau_date(), today + 1);
    EXPECT_EQ(Player().daily_coin_count(), 0);
}

TEST_F(SessionTest, ANewDayResetsDailyCounters) {
    Player().set_dau_count(0);
    Player().clear_recent_days_turns_played();
    Player().set_daily_turns_completed(5);
    Player().set_daily_session_seconds(70);
    Player().set_session_seconds(700);
    Player().set_rv_daily_turns(15);
    Player().set_ads_daily_interstitial_count(3);
    (*Player().mutable_engagement_mod_values())["dau"] = 2;
    for (const char* flag : {"EOT_RV_DailyCount", "match_of_the_day"}) (*Player().mutable_flags())[flag] = 1;
    Run(game::CreateLogDAUCommand(20'000));
    EXPECT_EQ(Player().dau_date(), 20'000);
    EXPECT_EQ(Player().dau_count(), 1);
    EXPECT_EQ(Player().recent_days_turns_played_size(), 0) << "no earlier day is recorded on the first day";
    EXPECT_EQ(Player().daily_session_seconds(), 0);
    EXPECT_EQ(Player().session_seconds(), 700);
    EXPECT_EQ(Player().daily_turns_completed(), 0);
    EXPECT_EQ(Player().rv_daily_turns(), 0);
    EXPECT_EQ(Player().ads_daily_interstitial_count(), 0);
    EXPECT_FALSE(Player().engagement_mod_values().contains("dau"))
        << "the daily adjustment of the difficulty of goals is removed";
    for (const char* flag : {"EOT_RV_DailyCount", "match_of_the_day"}) EXPECT_FALSE(game::CheckFlag(Player(), flag));

    for (int day = 1; day <= 31; ++day) {
        Player().set_daily_turns_completed(day);
        Run(game::CreateLogDAUCommand(20'000 + day));
    }
    EXPECT_EQ(Player().recent_days_turns_played_size(), 30);
    EXPECT_EQ(Player().recent_days_turns_played(0), 2);
    EXPECT_EQ(Player().recent_days_turns_played(29), 31);
}

} // namespace client
