#include "match/streaks/StreakCommands.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/Resources.h"

namespace game {

namespace {
const platform::Log streakLog("game.KeepStreakCommand");
}

PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost) {
    KeepStreakCommand payload;
    payload.set_streak(streak);
    payload.set_difficulty(std::move(difficulty));
    payload.set_coin_cost(coinCost);
    return Command(std::move(payload));
}

PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue) {
    SetStreakCommand payload;
    payload.set_is_lose_streak(isLoseStreak);
    payload.set_new_streak_value(newValue);
    return Command(std::move(payload));
}

PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit) {
    RechargeTurnsCommand payload;
    payload.set_recharge_amount(rechargeAmount);
    payload.set_daily_limit_amount(dailyLimit);
    return Command(std::move(payload));
}

PlayerCommand CreateResetTurnsCommand() {
    RechargeTurnsCommand payload;
    payload.set_reset(true);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const KeepStreakCommand& command, CommandScope& scope) {
    streakLog.Info("Executing KeepStreak command.");
    auto& statsByDifficulty = *scope.player.record.mutable_player_stats();
    const auto stats = statsByDifficulty.find(command.difficulty());
    if (stats == statsByDifficulty.end())
        return ErrorResult("Could not find stats for difficulty " + command.difficulty());
    if (command.coin_cost() > 0) {
        const int coins = GetCoins(scope.player, scope.now);
        if (coins < command.coin_cost())
            return ErrorResult(fmt::format("Not enough coins, has: {} needs: {}", coins, command.coin_cost()));
        GrantResource(scope.player, KnownETs::Coins, -command.coin_cost(), scope.now,
                      scope.CreateContext(GrantContextType::KeepStreakPayment));
    }
    // Keeps the longer of two streaks: the restored one, or the one that the player has won since the loss.
    stats->second.set_cur_win_streak(std::max(stats->second.cur_win_streak(), command.streak()));
    stats->second.set_prev_win_streak(0);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SetStreakCommand& command, CommandScope& scope) {
    if (command.is_lose_streak())
        scope.player.record.set_lose_streak_count(command.new_streak_value());
    else
        scope.player.record.set_streak_count(command.new_streak_value());
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const RechargeTurnsCommand& command, CommandScope& scope) {
    const int recharge = command.recharge_amount();
    const int turns =
        std::min(scope.player.record.rv_daily_turns() - recharge, command.daily_limit_amount() - recharge);
    scope.player.record.set_rv_daily_turns(command.reset() ? 0 : std::max(0, turns));
    return OkResult();
}

void AddStreakCommands(CommandTable& commands) {
    commands.Add<KeepStreakCommand>();
    commands.Add<RechargeTurnsCommand>();
    commands.Add<SetStreakCommand>();
}

} // namespace game
