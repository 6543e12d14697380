// Developer tools for features that players otherwise unlock only after some days or many matches.
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"
#include "lobby/rate_app/RateAppManager.h"
#include "state/BoardSizes.h"
#include "state/PlayerStats.h"

namespace client {
namespace {

using game::AdminCommand;
using game::CommandScope;
using ButtonGroup = DeveloperTools::ButtonGroup;

constexpr int winsPerDifficulty = 10;

void AddWins(CommandScope& scope) {
    for (const auto* difficulty : game::BoardSizes) {
        auto& stats = (*scope.player.record.mutable_player_stats())[difficulty];
        for (int i = 0; i < winsPerDifficulty; ++i) {
            game::IncGamesWon(stats);
            game::IncreasedWinStreakModelEvent event;
            event.set_new_win_streak(stats.cur_win_streak());
            event.set_difficulty(difficulty);
            scope.player.Raise(std::move(event));
        }
    }
}

const DeveloperTools featureTools([](DeveloperTools& tools) {
    tools.Action("ResetFeatureUnlocks", [](auto&, auto&) { FtueUnlockingFeaturesManager::ResetFeatureUnlocks(); });
    tools.Action("AddDaysUnlocked", [](const AdminCommand& command, CommandScope& scope) {
        auto& calendar = *scope.player.record.mutable_daily_login_calendar_state();
        calendar.set_claimed_day(calendar.claimed_day() + command.int_argument());
    });
    tools.Action("IncrementWins", [](auto&, CommandScope& scope) { AddWins(scope); });

    tools.Button("Reset Unlocks", [] { RunAction("ResetFeatureUnlocks"); });
    tools.Button(
        "+x Days Unlock", [] { WrapErrors(AskNumber([](int days) { RunAction("AddDaysUnlocked", days); })); },
        ButtonGroup::Rare);
    tools.Button("+30 Wins", [] { RunAction("IncrementWins"); }, ButtonGroup::Rare);
    tools.Button(
        "Prompt Review",
        [] {
            if (const auto& rateApp = ServiceLocator::RateApp) WrapErrors(rateApp->PromptForRating(true));
        },
        ButtonGroup::Rare);
});

} // namespace
} // namespace client
