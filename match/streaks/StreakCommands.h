#pragma once

#include "state/Commands.h"

namespace game {

/// Gives a lost streak back, for coins or for nothing. A streak of 0 forgets the one that could have been kept.
PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost);
PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue);
/// Gives turns back after a video: so many are left before the day's next one, whatever was played.
PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit);
PlayerCommand CreateResetTurnsCommand();
void AddStreakCommands(CommandTable& commands);

} // namespace game
