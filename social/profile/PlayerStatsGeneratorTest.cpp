#include "social/profile/PlayerStatsGenerator.h"

#include "game/GameTest.h"

namespace client {

class PlayerStatsTest : public RunningGameTest {};

TEST_F(PlayerStatsTest, AveragesAreFormattedWithOneDecimal) {
    for (const auto& [average, text] : {std::pair(2.f, "2.0"), std::pair(.66f, "0.7"), std::pair(9.96f, "10.0")})
        EXPECT_EQ(FormatTenths(average), text);
}

TEST_F(PlayerStatsTest, BotStatisticsAreConsistentAndDoNotChange) {
    auto& player = GameState::Player->record;
    player.set_my_elo(1500);
    auto& hard = (*player.mutable_player_stats())["Hard"];
    hard.set_games_played(40);
    const auto load = [](std::int64_t id) {
        PlayerProfile profile;
        profile.PlayerId = id;
        profile.IsBot = true;
        return *PlayerStatsGenerator::LoadStats(profile);
    };
    const PlayerStats first = load(9'001), again = load(9'001), other = load(77'777'777'777);
    EXPECT_EQ(first.Elo, 1395);
    for (const std::string difficulty : PlayerStatsGenerator::Difficulties) {
        SCOPED_TRACE(difficulty);
        const auto &firstStats = first.PerDifficultyStats.at(difficulty),
                   &repeatedStats = again.PerDifficultyStats.at(difficulty);
        EXPECT_EQ(firstStats.GamesPlayed, repeatedStats.GamesPlayed);
        EXPECT_EQ(firstStats.TotalPoints, repeatedStats.TotalPoints);
        for (const auto* stats : {&firstStats, &other.PerDifficultyStats.at(difficulty)}) {
            EXPECT_TRUE(stats->HasStats);
            EXPECT_GE(stats->GamesWon, 2);
            EXPECT_LE(stats->GamesWon, stats->GamesPlayed);
            EXPECT_GT(stats->TurnsSubmitted, 0);
            EXPECT_LE(stats->PerfectRounds, stats->TurnsSubmitted);
            EXPECT_GE(stats->MaxWinStreak, stats->CurWinStreak);
        }
    }
    EXPECT_GE(first.PerDifficultyStats.at("Hard").GamesPlayed, 45)
        << "a bot has played about as many matches as the player";
}

TEST_F(PlayerStatsTest, StatisticsOfPlayersAreNotGenerated) {
    auto& player = GameState::Player->record;
    auto& easy = (*player.mutable_player_stats())["Easy"];
    easy.set_games_played(4);
    easy.set_games_won(3);
    easy.set_total_points_won(410);
    PlayerProfile me;
    me.PlayerId = player.id();
    me.IsBot = true; // the player's own statistics are never generated, not even with this flag
    const auto stats = PlayerStatsGenerator::LoadStats(me)->PerDifficultyStats;
    EXPECT_FLOAT_EQ(stats.at("Easy").WinRate, .75f);
    EXPECT_EQ(stats.at("Easy").AverageScore, 102);
    EXPECT_EQ(stats.at("Easy").AverageScorePerTurn, 0) << "no turns were counted";
    EXPECT_FALSE(stats.at("Hard").HasStats);

    PlayerProfile stranger;
    stranger.PlayerId = 12;
    EXPECT_FALSE(PlayerStatsGenerator::LoadStats(stranger));
}

} // namespace client
