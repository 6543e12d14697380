#include "economy/crowns_chest/CrownsChest.h"

#include "state/Commands.h"
#include "state/Grants.h"
#include "state/Tuning.h"

namespace game {

namespace {
constexpr auto Day = std::chrono::hours(24);
}

TimeSpan CrownsChestTimeRemaining(const Player& player, Time now) {
    if (!player.has_daily_point_turn_in_time()) return {};
    const TimeSpan left = ToTime(player.daily_point_turn_in_time()) + Day - now;
    return left > 2 * Day ? TimeSpan{} : std::max(TimeSpan{}, left); // a clock that was wrong once locks nothing
}

CrownsChestState GetCrownsChestState(const Player& player, Time now) {
    if (CrownsChestTimeRemaining(player, now) > TimeSpan{}) return CrownsChestState::CoolingDown;
    return player.daily_point_count() >= CrownsInChest ? CrownsChestState::Collect : CrownsChestState::InProgress;
}

int CrownsForDuel(const LivePlayer& player, DuelOutcome outcome) {
    const CrownTuning& tuning = Tuning(player).crown_tuning();
    switch (outcome) {
    case DuelOutcome::Win: return tuning.win();
    case DuelOutcome::Draw: return tuning.draw();
    case DuelOutcome::Loss: return tuning.loss();
    default: return 0;
    }
}

void AddCrownsForDuel(LivePlayer& player, DuelOutcome outcome, Time now) {
    if (GetCrownsChestState(player, now) == CrownsChestState::CoolingDown) return;
    player.record.set_daily_point_count(player.record.daily_point_count() + CrownsForDuel(player, outcome));
}

PlayerCommand CreateTurnInDailyWinCommand() { return Command(TurnInDailyWinCommand()); }
PlayerCommand CreateClaimW2ECrownRewardCommand() { return Command(ClaimW2ECrownRewardCommand()); }

PlayerCommandResult ExecuteCommand(const TurnInDailyWinCommand&, CommandScope& scope) {
    Player& record = scope.player.record;
    if (record.daily_point_count() < CrownsInChest) return ErrorResult("Player didn't have enough points to turn in!");
    record.set_daily_point_count(0);
    record.set_daily_point_w2e_wins(0);
    const bool isSecondToday = record.has_daily_point_free_reset() &&
                               std::chrono::abs(scope.now - ToTime(record.daily_point_free_reset())) < Day;
    *(isSecondToday ? record.mutable_daily_point_turn_in_time() : record.mutable_daily_point_free_reset()) =
        ToTimestamp(scope.now);

    const GrantResult given = ProcessGrants(scope.player, Tuning(scope.player).daily_chest_rewards(), scope.now,
                                            scope.Because(GrantContextType::DailyPuzzle));
    DailyWinResult result;
    result.mutable_grants()->Assign(given.AllGrants.begin(), given.AllGrants.end());
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const ClaimW2ECrownRewardCommand&, CommandScope& scope) {
    Player& record = scope.player.record;
    record.set_daily_point_count(record.daily_point_count() + 1);
    record.set_daily_point_w2e_wins(record.daily_point_w2e_wins() + 1);
    return OkResult();
}

void AddCrownsChestCommands(CommandTable& commands) {
    commands.Add<TurnInDailyWinCommand>();
    commands.Add<ClaimW2ECrownRewardCommand>();
}

} // namespace game
