#include "lobby/home/ArrivalCounts.h"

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

void CountAttributedInstall() {
    constexpr const char* counter = "did_install_attr_stat";
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Me().HasAttributedInstall) return;
    if (GameState::Player->record.counters().contains(counter)) return;
    Stats::Count(StatsAction::invite_friends_credited);
    WrapErrors(Enqueue(game::CreateSetCounterCommand(counter, 1)));
}

void CountDailyLogin() {
    constexpr const char* name = "daily_adjust_login";
    const game::LivePlayer& player = *GameState::Player;
    const int today = game::LocalDayNumber(GameTime::Now());
    if (!ServiceLocator::Adjust || game::GetFlag(player, name, -1) >= today) return;
    const int days = game::GetCounterValue(player, name) + 1;
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(name, today), game::CreateSetCounterCommand(name, days)}));
    ServiceLocator::Adjust->LogEvent("daily_login");
    if (days % 5 == 0) ServiceLocator::Adjust->LogEvent("daily_login_5");
}

} // namespace client
