#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Matches and videos fill the chest with crowns. After the player has opened it twice within 24 hours, matches earn no
// crowns for 24 hours.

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
