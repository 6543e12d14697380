#pragma once

#include "state/Commands.h"

namespace game {

// Commands for the player's gems in matches for stakes. They are idempotent.

PlayerCommand CreateInitializeHighStakesMatchCommand(std::string matchId, int tableEtid, int stakesAmount);
/// Pays the buy-in. Fails if the player has too few gems.
PlayerCommand CreateDepositTableStakesCommand(std::string matchId, int tableEtid);

/// Returns the buy-in, the reward and the look of the table to which a match for gems belongs. The table may have been
/// changed or removed since the match began. So if the player's record contains the match, the amounts come from there.
/// Returns none if there is neither such a table nor a record of the match.
std::optional<StakesTableComponent> FindStakes(const LivePlayer& player, const std::string& matchId, int stakesAmount);

struct StakesConclusion {
    int Payout = 0; // gems
    bool DidWin = false, DidBothPlayersDeposit = false;
    std::string Disposition = "Unknown";
};
PlayerCommand CreateConcludeStakesMatchCommand(std::string matchId, int tableEtid, const StakesConclusion& conclusion);
void AddStakesCommands(CommandTable& commands);

} // namespace game
