#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Named small numbers of the player, which any feature or content record uses without asking anybody.

/// Markers and small states. A flag that was never set reads as the default, one set to 0 as 0.
int GetFlag(const Player& player, const std::string& name, int defaultValue);
/// Whether the flag is above a value; the default for one that was never set.
bool CheckFlag(const Player& player, const std::string& name, bool defaultValue = false, int checkVal = 0);

/// Tallies; 0 at first.
int GetCounterValue(const Player& player, const std::string& name);
void SetCounter(LivePlayer& player, const std::string& name, int amount);
int IncrementCounter(LivePlayer& player, const std::string& name, int amount = 1);

/// Moments, kept in whole Unix seconds; 0 for one that was never set.
std::int64_t GetTimer(const Player& player, const std::string& name);
std::optional<Time> TryGetTimerDateTime(const Player& player, const std::string& name);
void SetTimer(LivePlayer& player, const std::string& name, std::int64_t unixSeconds);
std::int64_t GetTimeSinceTimer(const Player& player, const std::string& name, Time now);

// --- What these numbers mean.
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

/// Turns since something was last done: each grows with every turn.
namespace TurnCounters {
inline const std::string HowToPlayTutorial = "how_to_play_tutorial";
std::vector<std::string> GetAllTurnCounterNames();
} // namespace TurnCounters

PlayerCommand CreateSetFlagCommand(std::string name, int value);
/// The value that the flag has now, plus the amount.
PlayerCommand CreateIncrementFlagCommand(const Player& player, std::string name, int amount = 1);
PlayerCommand CreateSetCounterCommand(std::string name, int value);
/// The value that the counter has now, plus one.
PlayerCommand CreateIncrementCounterCommand(const Player& player, std::string name);
PlayerCommand CreateSetTimerCommand(std::string name, Time time);
PlayerCommand CreateResetTurnCounterCommand(std::string name);
void AddFlagCommands(CommandTable& commands);

} // namespace game
