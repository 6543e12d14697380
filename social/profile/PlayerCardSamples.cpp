#include "app/GameState.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

constexpr std::int64_t marigold = 4'711;

/// Returns the profile of a bot. A bot's statistics are generated, so the sample needs no service.
PlayerProfile Marigold() {
    PlayerProfile profile;
    profile.PlayerId = marigold;
    profile.ScreenName = "Marigold#4711";
    profile.AvatarUrl = "Avatar:Cat";
    profile.IsBot = true;
    return profile;
}

PlayerProfile Me() {
    PlayerProfile profile;
    profile.PlayerId = GameState::Player->record.id();
    profile.ScreenName = "Juniper#12";
    return profile;
}

void PlayALot(game::LivePlayer& player) {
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
    auto& versus = (*player.record.mutable_versus_stats())[marigold];
    const auto fill = [](game::PlayerStatistics& stats, int won, int best, int turn, int perfect, int points) {
        stats.set_games_played(12);
        stats.set_games_won(won);
        stats.set_games_lost(11 - won);
        stats.set_games_tied(1);
        stats.set_best_game_to_date(best);
        stats.set_best_turn_to_date(turn);
        stats.set_perfect_turns_submitted(perfect);
        stats.set_total_points_won(points);
    };
    fill(*versus.mutable_my_stats(), 7, 168, 44, 19, 1402);
    fill(*versus.mutable_their_stats(), 4, 151, 52, 19, 1288);
}

void PlayALotEarlier(game::LivePlayer& player) {
    PlayALot(player);
    player.record.set_my_elo(1240);
    (*player.record.mutable_experiment_overrides())["faq_redesign"] = 0;
}

const Samples
    playerCardSamples("social/card",
                      {{"PlayerProfileDialog", [] { return PlayerCard::Display(Marigold()); }, &PlayALot},
                       {"PlayerProfileDialog-me", [] { return PlayerCard::Display(Me()); }, &PlayALot},
                       {"PlayerStatsDialog", [] { return PlayerCard::Display(Marigold()); }, &PlayALotEarlier},
                       {"PlayerVsStatsDialog", [] { return PlayerVsStatsDialog::Display(Marigold()); }, &PlayALot}});

} // namespace
} // namespace client
