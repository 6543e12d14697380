#pragma once

#include "state/Commands.h"

namespace game {

/// Restores a winning streak that the player has lost. A `streak` of 0 discards it instead.
PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost);
PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue);
/// Creates the reward for a video: the player can take at least `rechargeAmount` more turns today without another
/// video. `dailyLimit` is the number of turns per day without a video.
PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit);
PlayerCommand CreateResetTurnsCommand();
void AddStreakCommands(CommandTable& commands);

} // namespace game
