#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Crowns fill a chest: some for each duel against another player, one for each video. Once a day the chest can be
// opened and goes on at once; after any further opening it rests for a day.

constexpr int CrownsInChest = 10;

enum class CrownsChestState { CoolingDown, InProgress, Collect };
CrownsChestState GetCrownsChestState(const Player& player, Time now);
TimeSpan CrownsChestTimeRemaining(const Player& player, Time now);

/// Opens the chest; its result tells what was in it.
PlayerCommand CreateTurnInDailyWinCommand();
/// One crown for a watched video, also while the chest rests.
PlayerCommand CreateClaimW2ECrownRewardCommand();
void AddCrownsChestCommands(CommandTable& commands);

} // namespace game
