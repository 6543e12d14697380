#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"
#include "state/ForeignGameState.h"
#include "state/PlayerId.h"
#include "state/PlayerLifecycle.h"
#include "state/PlayerStats.h"
#include "state/ReplacedRuns.h"
#include "state/WordStages.h"

#include <gmock/gmock.h>

namespace game {

using namespace std::chrono_literals;

class PlayerRecordTest : public testing::Test {
protected:
    PlayerRecordTest() { TimeSinceLastSession = {}; }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2)) + 10h;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates, CreatePlayer(now, 42)};
};

TEST_F(PlayerRecordTest, NewPlayerGetsTheFirstAuditEntryOnce) {
    EXPECT_EQ(player.record.id(), 42);
    EXPECT_EQ(ToTime(player.record.install_date()), now);
    EXPECT_FALSE(player.record.has_high_stakes());
    InitPlayer(player);
    InitPlayer(player);
    ASSERT_EQ(player.record.high_stakes().audit_trail_size(), 1);
    EXPECT_TRUE(player.record.high_stakes().audit_trail(0).ends_with(" - Initialized State"));
}

TEST_F(PlayerRecordTest, SessionReportsTheDaysOfInactivity) {
    std::vector<client::StatsValue> inactivity;
    client::ServiceLocator::Analytics = std::make_shared<client::AnalyticsManager>();
    client::ServiceLocator::Analytics->AddProvider([&](client::StatsAction action, const client::StatsProps& all) {
        if (action == client::StatsAction::begin_session)
            inactivity.push_back(all.at(client::StatsProp::days_of_inactivity));
    });
    BeginSession(player, now);
    BeginSession(player, now + 95h);
    client::ServiceLocator::Analytics.reset();

    EXPECT_EQ(inactivity, (std::vector<client::StatsValue>{0, 3}));
    EXPECT_EQ(TimeSinceLastSession, 95h);
    EXPECT_EQ(player.record.login_count(), 2);
    EXPECT_EQ(player.record.player_history().session_count(), 2);
    EXPECT_EQ(ToTime(player.record.last_seen_date()), now + 95h);
}

TEST_F(PlayerRecordTest, ChangingTheDeviceClockCausesNoAbsence) {
    const auto beginSession = [&](Time at, bool isOnline) {
        client::ServiceLocator::Time = std::make_shared<client::TimeManager>();
        const auto sinceEpoch = std::chrono::duration_cast<std::chrono::nanoseconds>(at - platform::UnixEpoch);
        if (isOnline) EXPECT_TRUE(client::ServiceLocator::Time->Synchronize(std::to_string(sinceEpoch.count())));
        BeginSession(player, at);
        client::ServiceLocator::Time.reset();
        return std::exchange((*player.record.mutable_flags())[longAbsenceFlag], 0);
    };
    using std::chrono::days;
    EXPECT_EQ(beginSession(now, false), 0);
    EXPECT_EQ(beginSession(now + days(7), false), 7) << "without the service's time, the device's time counts";
    EXPECT_EQ(beginSession(now + days(9), true), 0);
    EXPECT_EQ(beginSession(now - days(60), false), 0);
    EXPECT_EQ(beginSession(now + days(9), true), 0) << "the device's clock was set back and then corrected";
    EXPECT_EQ(beginSession(now + days(90), false), 0);
    EXPECT_EQ(beginSession(now + days(10), true), 0);
    EXPECT_EQ(beginSession(now + days(40), true), 30);
}

TEST_F(PlayerRecordTest, PlaytimeIncludesTheRunningSession) {
    EXPECT_EQ(PlaytimeToday(player, now), 0s);
    player.record.set_daily_session_seconds(100);
    *player.record.mutable_session_time() = ToTimestamp(now);
    EXPECT_EQ(PlaytimeToday(player, now + 20s), 120s);
    EXPECT_EQ(PlaytimeToday(player, now - 20s), 100s) << "the device's clock was set back";
}

TEST_F(PlayerRecordTest, StreaksSurviveDrawsOnly) {
    PlayerStatistics stats;
    for (const char* game : {"win", "win", "draw", "loss", "win"}) {
        MatchCompletionPerformance performance;
        performance.set_did_win(game == std::string("win"));
        performance.set_did_draw(game == std::string("draw"));
        performance.set_total_points_won(game == std::string("loss") ? 90 : 40);
        performance.set_total_letters_completed(12);
        performance.set_turns_submitted(6);
        performance.set_perfect_turns_submitted(1);
        performance.set_best_turn(game == std::string("draw") ? 33 : 20);
        UpdateVersusStatsWithPerformance(stats, performance);
        if (performance.did_draw()) EXPECT_EQ(stats.cur_win_streak(), 2);
    }
    EXPECT_EQ(stats.games_played(), 5);
    EXPECT_EQ(stats.games_won(), 3);
    EXPECT_EQ(stats.games_lost(), 1);
    EXPECT_EQ(stats.games_tied(), 1);
    EXPECT_EQ(stats.cur_win_streak(), 1);
    EXPECT_EQ(stats.prev_win_streak(), 2);
    EXPECT_EQ(stats.max_win_streak(), 2);
    EXPECT_EQ(stats.best_game_to_date(), 90);
    EXPECT_EQ(stats.total_letters_played(), 60);
    EXPECT_EQ(stats.total_points_won(), 4 * 40 + 90);
    EXPECT_EQ(stats.turns_submitted(), 30);
    EXPECT_EQ(stats.perfect_turns_submitted(), 5);
    EXPECT_EQ(stats.best_turn_to_date(), 33);
}

TEST_F(PlayerRecordTest, RunReplacedBecauseOfAWrongClockIsRestored) {
    const Time now = platform::UtcClock::now();
    const auto backUpRun = [&](const char* feature, int run, Time when) {
        PlayerStatistics state;
        state.set_games_won(run);
        state.set_games_lost(int(std::string_view(feature).size()));
        BackUpRun(player.record, feature, run, state, when);
    };
    for (int run = 1; run <= 3; ++run) backUpRun("week", run, now), backUpRun("season", run, now + 1h);
    PlayerStatistics state;
    EXPECT_FALSE(FindReplacedRun(player.record, "week", 1, state)) << "only the last two runs of each feature are kept";
    ASSERT_TRUE(RestoreRun(player.record, "season", 2, state));
    EXPECT_EQ(state.games_lost(), 6);
    EXPECT_FALSE(RestoreRun(player.record, "season", 2, state)) << "a run can be restored only once";
    ASSERT_TRUE(RestoreRun(player.record, "week", 2, state));
    EXPECT_EQ(state.games_lost(), 4);
    EXPECT_FALSE(FindFutureRun(player.record, "week", now, state));
    ASSERT_TRUE(RestoreFutureRun(player.record, "season", now, state));
    EXPECT_EQ(state.games_won(), 3);
    EXPECT_FALSE(FindFutureRun(player.record, "season", now, state));
}

TEST_F(PlayerRecordTest, SummedStatsLeaveTheSmallestBoardsOut) {
    auto& all = *player.record.mutable_player_stats();
    all["Easy"].set_games_won(2);
    all["Hard"].set_games_won(3);
    all["Mini"].set_games_won(50);
    all["Mini"].set_cur_win_streak(4);
    all["Easy"].set_max_win_streak(7);
    EXPECT_EQ(GetStatsSummedValue(player, "GamesWon"), 5);
    EXPECT_EQ(GetStatsSummedValue(player, "NoSuchNumber"), 0);
    EXPECT_EQ(GetMaxWinStreak(player), 4);
    EXPECT_EQ(boost::json::serialize(GetMatchStatsMetadata(player)).substr(0, 27), R"({"Easy":{"TurnsSubmitted":0)");
    EXPECT_TRUE(GetMatchStatsMetadata(player).at("Medium").as_object().empty());
}

TEST_F(PlayerRecordTest, OnlyTheLatest500OpponentsAreRemembered) {
    for (int id = 1; id <= 500; ++id) PlayedMatchFriend(player.record, id, now + id * 1s);
    PlayedMatchFriend(player.record, 1, now + 1h);
    EXPECT_EQ(player.record.match_friends_size(), 500);
    PlayedMatchFriend(player.record, 501, now + 2h);
    EXPECT_EQ(player.record.match_friends_size(), 500);
    EXPECT_TRUE(IsFriend(player, 1));
    EXPECT_FALSE(IsFriend(player, 2)) << "removes the friend whose last match was longest ago";
}

TEST_F(PlayerRecordTest, TheTutorialCountsAsDoneAfterFiveMatches) {
    SetCounter(player, "MatchesStarted", 4);
    EXPECT_FALSE(HasCompletedTutorial(player));
    SetCounter(player, "MatchesStarted", 5);
    EXPECT_TRUE(HasCompletedTutorial(player));
}

TEST_F(PlayerRecordTest, AStageRemembersItsLevels) {
    const auto& stage = templates->Add(1, "e_stage", R"({"wordStage": {"stageId": 3}})");
    templates->Add(2, "e_level", R"({"wordLevelReference": {"levelId": 30}})");
    EXPECT_FALSE(GetStageState(player, 1));
    EXPECT_FALSE(IsLevelCompleted(player, 2));

    EntityInstance& started = StartStage(player, stage);
    EXPECT_EQ(started.instance_id(), 1001);
    EXPECT_EQ(GetStageState(player, 1), &started);
    WordLevelPersistentState& level = StartLevel(started, 2, now);
    EXPECT_EQ(GetLevelState(player, 2), &level);
    level.set_has_ever_been_completed(true);
    level.add_current_words_found("TEA");
    RestartLevel(level, 2, now + 1h);
    EXPECT_TRUE(level.current_words_found().empty());
    EXPECT_EQ(ToTime(level.first_attempted_on()), now);
    EXPECT_TRUE(IsLevelCompleted(player, 2)) << "a completed level stays completed";
    started.mutable_persistent_data()->mutable_word_stage()->set_is_completed(true);
    EXPECT_TRUE(IsStageCompleted(player, 1));

    platform::LogRecorder log;
    EXPECT_FALSE(IsStageCompleted(player, 2));
    EXPECT_EQ(log.Count("2 was not a stage"), 1);
}

TEST_F(PlayerRecordTest, ForeignGameStateIsReplacedOrSetByKey) {
    CommandTable commands;
    AddForeignGameStateCommands(commands);
    const auto run = [&](PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, player, command).successful();
    };
    EXPECT_TRUE(run(CreateSetForeignGameStateKeyCommand("c", "3")));
    EXPECT_TRUE(run(CreateSetForeignGameStateCommand({{"a", "1"}, {"b", "2"}})));
    EXPECT_TRUE(run(CreateSetForeignGameStateKeyCommand("a", "0")));
    const auto& map = player.record.foreign_game_state().map();
    EXPECT_EQ((std::map<std::string, std::string>(map.begin(), map.end())),
              (std::map<std::string, std::string>{{"a", "0"}, {"b", "2"}}));
}

TEST(PlayerIdTest, EachFieldWithAPlayerIdIsKnown) {
    // If this test fails for a new field, add the field here, or to HoldsPlayerId if it can contain the local player's
    // id.
    const std::set<std::string> otherIntegers{"daily_session_seconds",
                                              "event_id",
                                              "event_instance_id",
                                              "id",
                                              "instance_id",
                                              "last_entity_id",
                                              "last_leaderboard_instance_id",
                                              "last_move_on",
                                              "my_elo",
                                              "offer_completed",
                                              "run",
                                              "seconds",
                                              "session_seconds",
                                              "time_played_ms"};
    std::set<const google::protobuf::Descriptor*> seen;
    std::set<std::string> unknown;
    const std::function<void(const google::protobuf::Descriptor&)> visit = [&](const auto& message) {
        if (!seen.insert(&message).second) return;
        for (int i = 0; i < message.field_count(); ++i) {
            const auto& field = *message.field(i);
            if (field.message_type()) visit(*field.message_type());
            const bool isSingleValue =
                // Ignores lists and maps. The player ids in them are those of other players, such as friends.
                !field.is_repeated() && !message.map_key();
            if (isSingleValue && field.cpp_type() == field.CPPTYPE_INT64 && !HoldsPlayerId(field) &&
                !otherIntegers.contains(field.name()))
                unknown.insert(field.name());
        }
    };
    visit(*Player::descriptor());
    EXPECT_THAT(unknown, testing::IsEmpty());
}

} // namespace game
