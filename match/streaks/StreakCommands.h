#pragma once

#include "state/Commands.h"

namespace game {

/// Restores a winning streak that the player has lost. `coinCost` is 0 if this is free. If `streak` is 0, discards the
/// lost streak instead, so that it can no longer be restored.
PlayerCommand CreateKeepStreakCommand(int streak, std::string difficulty, int coinCost);
PlayerCommand CreateSetStreakCommand(bool isLoseStreak, int newValue);
/// After `dailyLimit` turns in a day, the player has to watch a video before the next turn. Call this after the video:
/// the player then has at least `rechargeAmount` turns until the next video.
PlayerCommand CreateRechargeTurnsCommand(int rechargeAmount, int dailyLimit);
PlayerCommand CreateResetTurnsCommand();
void AddStreakCommands(CommandTable& commands);

} // namespace game
