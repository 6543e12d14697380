#pragma once

#include "state/Commands.h"

namespace game {

/// Restores a winning streak that the player has lost. A `streak` of 0 discards it instead.
PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost);
PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue);
/// After `dailyLimit` turns in a day, the player has to watch a video before the next turn. Call this after the video:
/// the player then has at least `rechargeAmount` turns until the next video.
PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit);
PlayerCommand CreateResetTurnsCommand();
void AddStreakCommands(CommandTable& commands);

} // namespace game
