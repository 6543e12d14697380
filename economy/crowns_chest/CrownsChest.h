#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// If the player opens the chest twice within 24 hours, a cooldown of 24 hours begins.

constexpr int CrownsChestCapacity = 10;

enum class CrownsChestState { CoolingDown, InProgress, Collect };
CrownsChestState GetCrownsChestState(const Player& player, Time now);
TimeSpan CrownsChestTimeRemaining(const Player& player, Time now);

/// Opens the chest; the result lists the rewards.
PlayerCommand CreateTurnInDailyWinCommand();
/// Adds one crown for a watched video, even during the cooldown.
PlayerCommand CreateClaimW2ECrownRewardCommand();
void AddCrownsChestCommands(CommandTable& commands);

} // namespace game
