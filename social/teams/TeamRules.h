#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// What a team brings into the player's record: the price of founding one, and a reward for each help on either side.

/// What it costs; null where it is free.
const Requirement* TeamCreateCost(const LivePlayer& player);
/// Whether he has had his reward for that request and this other player.
bool WasHelpPaid(const Player& player, const std::string& requestId, std::int64_t otherPlayer);

/// What the service gives for a help, with its proof that it means it.
struct HelpReward {
    std::string requestId;
    std::int64_t otherPlayer = 0; ///< who asked, or who helped
    std::string payload, signature;
};
/// For his help. It comes once, however often it is sent.
PlayerCommand CreateRecordRequestClickedCommand(const HelpReward& reward);
/// For his own request, once others have filled it.
PlayerCommand CreateRecordRequestClaimedCommand(const HelpReward& reward);
/// Takes the price, when the team exists.
PlayerCommand CreateRecordTeamCreatedCommand();
void AddTeamCommands(CommandTable& commands);

} // namespace game
