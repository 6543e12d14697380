#include "match/records/CompletedMatches.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "simulation/CommandRunner.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

class CompletedMatchesTest : public testing::Test {
protected:
    CompletedMatchesTest() {
        AddCompletedMatchCommands(commands);
        AddCrownsChestCommands(commands); // completed matches also fill the crowns chest
        templates->Add(KnownETs::Coins, "e_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        templates->Add(KnownETs::GlobalTuningEtid, "e_tuning",
                       R"({"globalTuning": {"crownTuning": {"win": 2, "draw": 1, "loss": 1}}})");
    }
    PlayerCommandResult Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, player, command);
    }
    /// Records a hard match that was won with 40 points and pays 10 coins, unless `change` says otherwise.
    PlayerCommandResult Complete(std::string id, const std::function<void(LogMatchCompletedCommand&)>& change = {}) {
        LogMatchCompletedCommand match;
        match.set_match_id(std::move(id));
        match.set_did_win(true);
        match.set_difficulty("Hard");
        match.set_total_points(40);
        match.set_opponent_id(7);
        match.set_coins_awarded(10);
        if (change) change(match);
        return Run(CreateLogMatchCompletedCommand(std::move(match)));
    }
    static void Lose(LogMatchCompletedCommand& match) { match.set_did_win(false); }

    const Time now = platform::UtcClock::now();
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(CompletedMatchesTest, EachMatchCountsOnce) {
    (*player.record.mutable_bot_match_difficulty())["a"] = 1;
    EXPECT_EQ(Complete("a").model_events(1).increased_win_streak().new_win_streak(), 1);
    (*player.record.mutable_bot_match_difficulty())["a"] = 1;
    Complete("a");
    EXPECT_TRUE(player.record.bot_match_difficulty().empty());
    EXPECT_EQ(GetCoins(player, now), 10);
    EXPECT_EQ(player.record.daily_coin_count(), 10);
    EXPECT_EQ(player.record.daily_point_count(), 2);
    const PlayerStatistics& stats = player.record.player_stats().at("Hard");
    EXPECT_EQ(stats.games_won(), 1);
    EXPECT_EQ(stats.best_game_to_date(), 40);
    EXPECT_EQ(GetVersusStats(player, 7)->my_stats().games_played(), 1);
}

TEST_F(CompletedMatchesTest, AveragesLeaveOutTheMatchThatStillRuns) {
    const auto playTurns = [&](int turns) {
        auto& stats = (*player.record.mutable_player_stats())["Hard"];
        stats.set_turns_submitted(stats.turns_submitted() + turns);
        stats.set_total_words_completed(stats.total_words_completed() + 3 * turns);
    };
    const auto ofFourTurns = [](LogMatchCompletedCommand& match) {
        match.mutable_my_performance()->set_turns_submitted(4);
        match.mutable_my_performance()->set_total_words_completed(12);
    };
    const auto finishedTotals = [&] {
        const FinishedMatchTotals totals = GetFinishedMatchTotals(player.record, "Hard");
        return std::pair(totals.turns, totals.words);
    };
    playTurns(4 + 2);
    Complete("a", ofFourTurns);
    EXPECT_EQ(finishedTotals(), std::pair(4, 12));
    playTurns(2);
    Complete("b", ofFourTurns);
    EXPECT_EQ(finishedTotals(), std::pair(8, 24));

    player.record.clear_counters(); // older saves do not have these counters
    EXPECT_EQ(finishedTotals(), std::pair(8, 24));
    playTurns(4);
    Complete("c", ofFourTurns);
    EXPECT_EQ(finishedTotals(), std::pair(12, 36));
}

TEST_F(CompletedMatchesTest, OnlyPlayedOnlineMatchesBringCrownsAndStatistics) {
    struct {
        const char* name;
        std::function<void(LogMatchCompletedCommand&)> change;
        int totalCrowns, totalPlayed;
    } cases[] = {
        {"lost", Lose, 1, 1},
        {"given up", [](auto& match) { Lose(match), match.set_was_conceded(true); }, 1, 2},
        {"the opponent gave up", [](auto& match) { match.set_was_conceded(true); }, 3, 3},
        {"a draw", [](auto& match) { Lose(match), match.set_did_draw(true); }, 4, 4},
        {"cancelled", [](auto& match) { match.set_was_cancelled(true); }, 4, 4},
        {"practice", [](auto& match) { match.set_was_practice(true); }, 4, 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Complete(c.name, c.change);
        EXPECT_EQ(player.record.daily_point_count(), c.totalCrowns);
        EXPECT_EQ(player.record.player_stats().at("Hard").games_played(), c.totalPlayed);
    }
    EXPECT_EQ(GetCoins(player, now), 60);
}

TEST_F(CompletedMatchesTest, TheOldestMatchesAreDeleted) {
    for (int i = 0; i < 2500; ++i) player.record.add_recent_matches_completed(std::to_string(i));
    (*player.record.mutable_match_coints_awarded())["0"] = 5;
    Complete("new");
    EXPECT_EQ(player.record.recent_matches_completed_size(), 2500);
    EXPECT_EQ(player.record.recent_matches_completed(0), "1");
    EXPECT_FALSE(player.record.match_coints_awarded().contains("0"));
}

TEST_F(CompletedMatchesTest, AStreakCanBeKeptForCoins) {
    for (const char* id : {"a", "b", "c"}) Complete(id);
    Run(CreateLogMatchEndSummaryCommand({"d"}, {{"Hard", 0}}, 0));
    const PlayerStatistics& stats = player.record.player_stats().at("Hard");
    EXPECT_EQ(stats.prev_win_streak(), 3);
    EXPECT_EQ(stats.cur_win_streak(), 0);
    Run(CreateLogMatchEndSummaryCommand({}, {{"Hard", 3}}, 25));
    EXPECT_EQ(stats.cur_win_streak(), 3);
    EXPECT_EQ(GetCoins(player, now), 5);
    Complete("d");
    EXPECT_EQ(GetCoins(player, now), 5) << "the summary has already paid for this match";
    Run(CreateSyncELOCommand(1350));
    EXPECT_EQ(player.record.my_elo(), 1350);
}

} // namespace game
