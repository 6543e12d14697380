#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Named numbers in the player's record: flags, counters and timers. Any feature may use them.

/// Returns the value of a flag. Returns `defaultValue` only if the flag was never set, not if its value is 0.
int GetFlag(const Player& player, const std::string& name, int defaultValue);
/// Whether the flag's value is greater than `checkVal`. Returns `defaultValue` if the flag was never set.
bool CheckFlag(const Player& player, const std::string& name, bool defaultValue = false, int checkVal = 0);

/// Returns the value of a counter; 0 if it was never set.
int GetCounterValue(const Player& player, const std::string& name);
void SetCounter(LivePlayer& player, const std::string& name, int amount);
int IncrementCounter(LivePlayer& player, const std::string& name, int amount = 1);

/// Returns the time that a timer stores, as a Unix time in seconds; 0 if it was never set.
std::int64_t GetTimer(const Player& player, const std::string& name);
std::optional<Time> TryGetTimerDateTime(const Player& player, const std::string& name);
void SetTimer(LivePlayer& player, const std::string& name, std::int64_t unixSeconds);
/// Returns the seconds since the time that the timer stores. If the timer was never set, the result is longer than any
/// cooldown.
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

/// Names of counters that increase with every turn. HowToPlayTutorial counts the turns since the dialog that explains
/// the game last opened by itself.
namespace TurnCounters {
inline const std::string HowToPlayTutorial = "how_to_play_tutorial";
std::vector<std::string> GetAllTurnCounterNames();
} // namespace TurnCounters

PlayerCommand CreateSetFlagCommand(std::string name, int value);
/// Creates a command that sets the flag to a fixed value: its value at the time of this call, plus `amount`.
PlayerCommand CreateIncrementFlagCommand(const Player& player, std::string name, int amount = 1);
PlayerCommand CreateSetCounterCommand(std::string name, int value);
/// Creates a command that sets the counter to a fixed value: its value at the time of this call, plus one.
PlayerCommand CreateIncrementCounterCommand(const Player& player, std::string name);
PlayerCommand CreateSetTimerCommand(std::string name, Time time);
PlayerCommand CreateResetTurnCounterCommand(std::string name);
void AddFlagCommands(CommandTable& commands);

} // namespace game
