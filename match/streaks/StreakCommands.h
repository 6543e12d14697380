#pragma once

#include "state/Commands.h"

namespace game {

/// Restores a lost streak, for coins or free. A streak of 0 discards the lost streak.
PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost);
PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue);
/// Grants turns for watching a video. Afterwards the player has at least `rechargeAmount` turns until the next video is
/// due.
PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit);
PlayerCommand CreateResetTurnsCommand();
void AddStreakCommands(CommandTable& commands);

} // namespace game
