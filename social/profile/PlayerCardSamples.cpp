#include "app/GameState.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

constexpr std::int64_t botId = 4'711;

/// Returns the profile of a bot. A bot's statistics are generated, so the sample needs no service.
PlayerProfile CreateBotProfile() {
    PlayerProfile profile;
    profile.PlayerId = botId;
    profile.ScreenName = "Marigold#4711";
    profile.AvatarUrl = "Avatar:Cat";
    profile.IsBot = true;
    return profile;
}

PlayerProfile CreateMyProfile() {
    PlayerProfile profile;
    profile.PlayerId = GameState::Player->record.id();
    profile.ScreenName = "Juniper#12";
    return profile;
}

void FillStatistics(game::LivePlayer& player) {
    (*player.record.mutable_experiment_overrides())["faq_redesign"] = 1;
    for (const char* difficulty : {"Easy", "Hard"}) {
        auto& stats = (*player.record.mutable_player_stats())[difficulty];
        stats.set_games_played(48);
        stats.set_games_won(31);
        stats.set_turns_submitted(420);
        stats.set_perfect_turns_submitted(96);
        stats.set_total_points_won(5140);
        stats.set_total_letters_completed(1650);
        stats.set_total_words_completed(512);
        stats.set_total_bonus_squares(140);
        stats.set_best_game_to_date(174);
        stats.set_best_turn_to_date(61);
        stats.set_cur_win_streak(3);
        stats.set_max_win_streak(9);
    }
    auto& versus = (*player.record.mutable_versus_stats())[botId];
    const auto fillVersusStats = [](game::PlayerStatistics& stats, int gamesWon, int bestGame, int bestTurn,
                                    int perfectTurns, int points) {
        stats.set_games_played(12);
        stats.set_games_won(gamesWon);
        stats.set_games_lost(11 - gamesWon);
        stats.set_games_tied(1);
        stats.set_best_game_to_date(bestGame);
        stats.set_best_turn_to_date(bestTurn);
        stats.set_perfect_turns_submitted(perfectTurns);
        stats.set_total_points_won(points);
    };
    fillVersusStats(*versus.mutable_my_stats(), 7, 168, 44, 19, 1402);
    fillVersusStats(*versus.mutable_their_stats(), 4, 151, 52, 19, 1288);
}

void FillStatisticsForOldDesign(game::LivePlayer& player) {
    FillStatistics(player);
    player.record.set_my_elo(1240);
    (*player.record.mutable_experiment_overrides())["faq_redesign"] = 0;
}

const Samples playerCardSamples(
    "social/card",
    {{"PlayerProfileDialog", [] { return PlayerCard::Display(CreateBotProfile()); }, &FillStatistics},
     {"PlayerProfileDialog-me", [] { return PlayerCard::Display(CreateMyProfile()); }, &FillStatistics},
     {"PlayerStatsDialog", [] { return PlayerCard::Display(CreateBotProfile()); }, &FillStatisticsForOldDesign},
     {"PlayerVsStatsDialog", [] { return PlayerVsStatsDialog::Display(CreateBotProfile()); }, &FillStatistics}});

} // namespace
} // namespace client
