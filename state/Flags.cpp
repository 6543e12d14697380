#include "state/Flags.h"

#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/PlayerActions.h"
#include "state/PlayerNames.h"

namespace game {

namespace {

template <class Map, class Value> Value Read(const Map& map, const std::string& name, Value defaultValue) {
    const auto entry = map.find(name);
    return entry == map.end() ? defaultValue : Value(entry->second);
}

std::string ScriptFlag(int scriptEtid) { return "UXScript_" + std::to_string(scriptEtid); }
std::string RewardCounter(int rewardEtid) { return "st_reward_" + std::to_string(rewardEtid); }

const platform::Log setFlagLog("game.SetFlagCommand"), setCounterLog("game.SetCounterCommand"),
    setTimerLog("game.SetTimerCommand");

constexpr const char* accountSetUpCounter = "AccountSetupFlowCompleted";

} // namespace

int GetFlag(const Player& player, const std::string& name, int defaultValue) {
    return Read(player.flags(), name, defaultValue);
}
bool CheckFlag(const Player& player, const std::string& name, bool defaultValue, int checkVal) {
    const auto entry = player.flags().find(name);
    return entry == player.flags().end() ? defaultValue : entry->second > checkVal;
}

int GetCounterValue(const Player& player, const std::string& name) { return Read(player.counters(), name, 0); }
void SetCounter(LivePlayer& player, const std::string& name, int amount) {
    (*player.record.mutable_counters())[name] = amount;
}
int IncrementCounter(LivePlayer& player, const std::string& name, int amount) {
    int& value = (*player.record.mutable_counters())[name];
    return value = int(unsigned(value) + unsigned(amount));
}

std::int64_t GetTimer(const Player& player, const std::string& name) {
    return Read(player.client_timers(), name, std::int64_t(0));
}
std::optional<Time> TryGetTimerDateTime(const Player& player, const std::string& name) {
    if (!player.client_timers().contains(name)) return {};
    return FromUnixTime(GetTimer(player, name));
}
void SetTimer(LivePlayer& player, const std::string& name, std::int64_t unixSeconds) {
    (*player.record.mutable_client_timers())[name] = unixSeconds;
}
std::int64_t GetTimeSinceTimer(const Player& player, const std::string& name, Time now) {
    constexpr std::int64_t day = 24 * 60 * 60;
    const std::int64_t nowSeconds = ToUnixTime(now), secondsSince = nowSeconds - GetTimer(player, name);
    // If a timer is more than a day in the future, it was set while the clock was wrong, and counts as never set.
    return secondsSince < -day ? nowSeconds : secondsSince;
}

bool IsUXScriptComplete(const Player& player, int scriptEtid) { return CheckFlag(player, ScriptFlag(scriptEtid)); }
void MarkUXScriptComplete(LivePlayer& player, int scriptEtid) {
    (*player.record.mutable_flags())[ScriptFlag(scriptEtid)] = 1;
}
bool HasSetupAccount(const Player& player) { return GetCounterValue(player, accountSetUpCounter) > 0; }
void MarkAccountSetUp(LivePlayer& player) { SetCounter(player, accountSetUpCounter, 1); }
bool HasPurchasedStarterBundle(const Player& player) { return GetCounterValue(player, "starter_bundle_purchased") > 0; }
bool HasClaimedSingleTimeReward(const Player& player, int rewardEtid) {
    return GetCounterValue(player, RewardCounter(rewardEtid)) > 0;
}
void MarkSingleRewardClaimed(LivePlayer& player, int rewardEtid) {
    IncrementCounter(player, RewardCounter(rewardEtid));
}
int GetTurnsCompletedForFeatures(const Player& player) {
    return GetCounterValue(player, Counter_TurnsCompletedForFeatures);
}
void IncTurnsCompletedForFeatures(LivePlayer& player, int amount) {
    IncrementCounter(player, Counter_TurnsCompletedForFeatures, amount);
}
int TotalTurnsAndFTUETurns(const Player& player) { return player.turns_completed() + player.ftue_turns_submitted(); }

std::vector<std::string> TurnCounters::GetAllTurnCounterNames() { return {HowToPlayTutorial}; }

PlayerCommand CreateSetFlagCommand(std::string name, int value) {
    SetFlagCommand payload;
    payload.set_flag_name(std::move(name));
    payload.set_flag_value(value);
    return Command(std::move(payload));
}
PlayerCommand CreateIncrementFlagCommand(const Player& player, std::string name, int amount) {
    const int value = GetFlag(player, name, 0) + amount;
    return CreateSetFlagCommand(std::move(name), value);
}
PlayerCommand CreateSetCounterCommand(std::string name, int value) {
    SetCounterCommand payload;
    payload.set_counter_name(std::move(name));
    payload.set_counter_value(value);
    return Command(std::move(payload));
}
PlayerCommand CreateIncrementCounterCommand(const Player& player, std::string name) {
    const int value = GetCounterValue(player, name) + 1;
    return CreateSetCounterCommand(std::move(name), value);
}
PlayerCommand CreateSetTimerCommand(std::string name, Time time) {
    SetTimerCommand payload;
    payload.set_timer_name(std::move(name));
    payload.set_timer_value(std::int64_t(ToUnixTime(time)));
    return Command(std::move(payload));
}
PlayerCommand CreateResetTurnCounterCommand(std::string name) {
    ResetTurnCounterCommand payload;
    payload.set_counter_name(std::move(name));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetFlagCommand& command, CommandScope& scope) {
    setFlagLog.Info("Processing set player flag command {} {}", command.flag_name(), command.flag_value());
    (*scope.player.record.mutable_flags())[command.flag_name()] = command.flag_value();
    if (command.flag_name() == Flag_FTUEComplete)
        SetTimer(scope.player, "ftue_completed_at", std::int64_t(ToUnixTime(scope.now)));
    scope.player.Raise(SetFlagModelEvent());
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const SetCounterCommand& command, CommandScope& scope) {
    setCounterLog.Info("Executing SetCounter command.");
    SetCounter(scope.player, command.counter_name(), command.counter_value());
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const SetTimerCommand& command, CommandScope& scope) {
    setTimerLog.Info("Processing set timer command {} {}", command.timer_name(), command.timer_value());
    SetTimer(scope.player, command.timer_name(), command.timer_value());
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const ResetTurnCounterCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_turn_counters())[command.counter_name()] = 0;
    return OkResult();
}

void AddFlagCommands(CommandTable& commands) {
    commands.Add<SetFlagCommand>();
    MarkAutomatic<SetFlagCommand>();
    commands.Add<SetCounterCommand>();
    MarkAutomatic<SetCounterCommand>();
    commands.Add<SetTimerCommand>();
    MarkAutomatic<SetTimerCommand>();
    commands.Add<ResetTurnCounterCommand>();
}

} // namespace game
