#include "economy/crowns_chest/CrownsChest.h"

#include "analytics/Stats.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/Tuning.h"

namespace game {

namespace {

using client::StatsProp;

constexpr auto Day = std::chrono::hours(24);

void LogEarnedCrowns(int crowns, std::string reason) {
    if (crowns > 0)
        client::Stats::Count(
            client::StatsAction::crown,
            {{StatsProp::kingdom, "earn"}, {StatsProp::phylum, std::move(reason)}, {StatsProp::quantity, crowns}});
}

} // namespace

TimeSpan CrownsChestTimeRemaining(const Player& player, Time now) {
    if (!player.has_daily_point_turn_in_time()) return {};
    const TimeSpan left = ToTime(player.daily_point_turn_in_time()) + Day - now;
    // Ignores a cooldown of more than two days, which was saved while the clock was wrong.
    return left > 2 * Day ? TimeSpan{} : std::max(TimeSpan{}, left);
}

CrownsChestState GetCrownsChestState(const Player& player, Time now) {
    if (CrownsChestTimeRemaining(player, now) > TimeSpan{}) return CrownsChestState::CoolingDown;
    return player.daily_point_count() >= CrownsChestCapacity ? CrownsChestState::Collect : CrownsChestState::InProgress;
}

/// Adds the crowns for a completed online match. A player who conceded the match earns none. During the chest's
/// cooldown, no match earns crowns.
static void AddCrownsForMatch(LivePlayer& player, const LogMatchCompletedCommand& match, Time now) {
    if (GetCrownsChestState(player, now) == CrownsChestState::CoolingDown) return;
    const CrownTuning& tuning = Tuning(player).crown_tuning();
    const int crowns = match.did_draw()       ? tuning.draw()
                       : match.did_win()      ? tuning.win()
                       : match.was_conceded() ? 0
                                              : tuning.loss();
    player.record.set_daily_point_count(player.record.daily_point_count() + crowns);
    LogEarnedCrowns(crowns, "game-over");
}

PlayerCommand CreateTurnInDailyWinCommand() { return Command(TurnInDailyWinCommand()); }
PlayerCommand CreateClaimW2ECrownRewardCommand() { return Command(ClaimW2ECrownRewardCommand()); }

PlayerCommandResult ExecuteCommand(const TurnInDailyWinCommand&, CommandScope& scope) {
    Player& record = scope.player.record;
    if (record.daily_point_count() < CrownsChestCapacity)
        return ErrorResult("Player didn't have enough points to turn in!");
    record.set_daily_point_count(0);
    record.set_daily_point_w2e_wins(0);
    const bool isSecondOpening = record.has_daily_point_free_reset() &&
                                 std::chrono::abs(scope.now - ToTime(record.daily_point_free_reset())) < Day;
    *(isSecondOpening ? record.mutable_daily_point_turn_in_time() : record.mutable_daily_point_free_reset()) =
        ToTimestamp(scope.now);

    const GrantResult grantResult = ProcessGrants(scope.player, Tuning(scope.player).daily_chest_rewards(), scope.now,
                                                  scope.CreateContext(GrantContextType::DailyPuzzle));
    client::Stats::Count(client::StatsAction::crown, {{StatsProp::kingdom, "complete"}});
    DailyWinResult result;
    result.mutable_grants()->Assign(grantResult.AllGrants.begin(), grantResult.AllGrants.end());
    return OkResult(std::move(result));
}

PlayerCommandResult ExecuteCommand(const ClaimW2ECrownRewardCommand&, CommandScope& scope) {
    Player& record = scope.player.record;
    record.set_daily_point_count(record.daily_point_count() + 1);
    record.set_daily_point_w2e_wins(record.daily_point_w2e_wins() + 1);
    LogEarnedCrowns(1, "w2e");
    return OkResult();
}

void AddCrownsChestCommands(CommandTable& commands) {
    commands.Add<TurnInDailyWinCommand>();
    commands.Add<ClaimW2ECrownRewardCommand>();
    FeatureHooks::OnOnlineMatchCounted.insert(&AddCrownsForMatch);
}

} // namespace game
