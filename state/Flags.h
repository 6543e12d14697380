#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Named numbers in the player's record, for any feature or content record.

/// Returns a flag, which is a marker or a small state. The default applies only if the flag was never set, not if it is
/// 0.
int GetFlag(const Player& player, const std::string& name, int defaultValue);
/// Whether the flag is above `checkVal`; `defaultValue` if it was never set.
bool CheckFlag(const Player& player, const std::string& name, bool defaultValue = false, int checkVal = 0);

/// Counters start at 0.
int GetCounterValue(const Player& player, const std::string& name);
void SetCounter(LivePlayer& player, const std::string& name, int amount);
int IncrementCounter(LivePlayer& player, const std::string& name, int amount = 1);

/// Timers hold a Unix time in whole seconds; 0 if never set.
std::int64_t GetTimer(const Player& player, const std::string& name);
std::optional<Time> TryGetTimerDateTime(const Player& player, const std::string& name);
void SetTimer(LivePlayer& player, const std::string& name, std::int64_t unixSeconds);
std::int64_t GetTimeSinceTimer(const Player& player, const std::string& name, Time now);

// --- Flags and counters with a fixed meaning
bool IsUXScriptComplete(const Player& player, int scriptEtid);
void MarkUXScriptComplete(LivePlayer& player, int scriptEtid);
bool HasSetupAccount(const Player& player);
void MarkAccountSetUp(LivePlayer& player);
bool HasPurchasedStarterBundle(const Player& player);
bool HasClaimedSingleTimeReward(const Player& player, int rewardEtid);
void MarkSingleRewardClaimed(LivePlayer& player, int rewardEtid);
int GetTurnsCompletedForFeatures(const Player& player);
void IncTurnsCompletedForFeatures(LivePlayer& player, int amount);
int TotalTurnsAndFTUETurns(const Player& player);

/// Counters of turns since an event. Each grows with every turn.
namespace TurnCounters {
inline const std::string HowToPlayTutorial = "how_to_play_tutorial";
std::vector<std::string> GetAllTurnCounterNames();
} // namespace TurnCounters

PlayerCommand CreateSetFlagCommand(std::string name, int value);
/// Sets the flag to its value at the time of this call, plus the amount.
PlayerCommand CreateIncrementFlagCommand(const Player& player, std::string name, int amount = 1);
PlayerCommand CreateSetCounterCommand(std::string name, int value);
/// Sets the counter to its value at the time of this call, plus one.
PlayerCommand CreateIncrementCounterCommand(const Player& player, std::string name);
PlayerCommand CreateSetTimerCommand(std::string name, Time time);
PlayerCommand CreateResetTurnCounterCommand(std::string name);
void AddFlagCommands(CommandTable& commands);

} // namespace game
