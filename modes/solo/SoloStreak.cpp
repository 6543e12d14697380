#include "modes/solo/SoloStreak.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "modes/solo/rules/SoloMonth.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/Loc.h"

namespace client {

platform::Task<bool> OfferSoloStreak() {
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    const int streak = game::SoloStreakToKeep(player, now);
    if (streak < 1 || !game::IsSoloMetaStreakEnabled(player) || !game::IsSoloStreakShown(player, now)) co_return true;
    const auto price = game::SoloKeepStreakPrice(player, streak);
    const std::string streakText = std::to_string(streak);
    const auto answer =
        co_await KeepStreakDialog::Display({.streak = streak,
                                            .header = Loc::alize("solo_streak", {{"streak", streakText}}),
                                            .body = Loc::alize("solo_streak_keep", {{"streak", streakText}}),
                                            .coins = price.coins,
                                            .allowsVideo = price.allowsVideo,
                                            .reason = "solo_keep_streak",
                                            .createKeepCommands = [](int coins) {
                                                return std::vector{game::CreateSoloGameKeepStreakCommand(true, coins)};
                                            }});
    if (answer == StreakAnswer::Closed) co_return false;
    if (!IsStreakKept(answer)) co_await Enqueue(game::CreateSoloGameKeepStreakCommand(false, 0));
    Stats::Count(StatsAction::view_solo_streak_pop_up, {{StatsProp::accepted, IsStreakKept(answer)}});
    co_return true;
}

} // namespace client
