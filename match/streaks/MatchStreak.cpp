#include "match/streaks/MatchStreak.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "content/KnownETs.h"
#include "match/streaks/StreakCommands.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/Loc.h"

namespace client {

namespace {

const game::PlayerStatistics* FindStats(const std::string& difficulty) {
    const auto& statsByDifficulty = GameState::Player->record.player_stats();
    const auto found = statsByDifficulty.find(difficulty);
    return found == statsByDifficulty.end() ? nullptr : &found->second;
}

} // namespace

bool CanKeepStreak(const std::string& difficulty) {
    const auto* stats = FindStats(difficulty);
    return stats && stats->prev_win_streak() > 1 && stats->cur_win_streak() < 1;
}

bool IsStreakLong(const std::string& difficulty) {
    constexpr int minLongStreak = 4;
    const auto* stats = FindStats(difficulty);
    return stats && stats->prev_win_streak() >= minLongStreak;
}

platform::Task<bool> OfferToKeepStreak(std::string difficulty, bool lastChance) {
    const auto* stats = FindStats(difficulty);
    if (!stats || (lastChance && GetExperimentVariant(ExperimentNames::KeepStreakLastChance) == 0)) co_return false;
    const int streak = stats->prev_win_streak(), price = game::GetKeepStreakCoinCost(*GameState::Player, streak);
    const StreakAnswer answer = co_await KeepStreakDialog::Display(
        {.streak = streak,
         .header = Loc::alize(lastChance ? "match_streak_restore" : "match_streak_keep"),
         .body =
             Loc::alize("restore_streak", {{"streak", std::to_string(streak)}, {"board", Loc::Difficulty(difficulty)}}),
         .coins = price,
         .allowsVideo = Feature::IsUnlocked(KnownETs::FeatureKeepStreakRv) &&
                        game::Tuning(*GameState::Player).keep_streak_tuning().max_coins_for_rv() >= price,
         .reason = "pay-to-keep-streak",
         .rewardedCurrency = "win-streak",
         .rewardedAmount = streak,
         .createKeepCommands = [streak, difficulty](int coins) {
             return std::vector{game::CreateKeepStreakCommand(streak, difficulty, coins)};
         }});
    const bool isKept = IsStreakKept(answer);
    // The player has not accepted the last offer to keep the lost streak, so the streak is deleted. Matches that the
    // player has won since the loss remain as a new streak.
    if (lastChance && !isKept) WrapErrors(Enqueue(game::CreateKeepStreakCommand(0, difficulty, 0)));
    Stats::Count(StatsAction::view_pay_to_keep_streak,
                 {{StatsProp::accepted, isKept}, {StatsProp::current_streak, streak}});
    co_return isKept;
}

} // namespace client
