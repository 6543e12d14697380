#include "lobby/home/LoginReports.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"

namespace client {

void ReportAttributedInstall() {
    constexpr const char* counter = "did_install_attr_stat";
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Me().HasAttributedInstall) return;
    if (GameState::Player->record.counters().contains(counter)) return;
    Stats::Count(StatsAction::invite_friends_credited);
    WrapErrors(Enqueue(game::CreateSetCounterCommand(counter, 1)));
}

void ReportDailyLogin() {
    constexpr const char* flagAndCounterName = "daily_adjust_login";
    const game::LivePlayer& player = *GameState::Player;
    const int today = game::LocalDayNumber(GameTime::Now());
    if (!ServiceLocator::Adjust || game::GetFlag(player, flagAndCounterName, -1) >= today) return;
    const int days = game::GetCounterValue(player, flagAndCounterName) + 1;
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(flagAndCounterName, today),
                                game::CreateSetCounterCommand(flagAndCounterName, days)}));
    ServiceLocator::Adjust->LogEvent("daily_login");
    if (days % 5 == 0) ServiceLocator::Adjust->LogEvent("daily_login_5");
}

} // namespace client
