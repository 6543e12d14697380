#pragma once

#include "state/Commands.h"

namespace game {

// The player's gems in matches that cost some. Whatever is repeated or comes out of order changes nothing.

PlayerCommand CreateInitializeHighStakesMatchCommand(std::string matchId, int tableEtid, int stakesAmount);
/// Pays the buy-in. Ask first whether the player has it.
PlayerCommand CreateDepositTableStakesCommand(std::string matchId, int tableEtid);

/// What such a match costs and brings, and how its table looks. What was noted when the player heard of it holds: the
/// table may be another by now, or gone. Null for a table that never was.
std::optional<StakesTableComponent> FindStakes(const LivePlayer& player, const std::string& matchId, int stakesAmount);

struct StakesConclusion {
    int Payout = 0; // gems
    bool DidWin = false, DidBothPlayersDeposit = false;
    std::string Disposition = "Unknown";
};
PlayerCommand CreateConcludeStakesMatchCommand(std::string matchId, int tableEtid, const StakesConclusion& conclusion);
void AddStakesCommands(CommandTable& commands);

} // namespace game
