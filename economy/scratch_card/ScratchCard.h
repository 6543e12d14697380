#pragma once

#include "state/Commands.h"

namespace game {

using ScratchCardRewards = google::protobuf::RepeatedPtrField<ScratchCardReward>;

/// Rolls the player's dice. Which one of the card's rewards wins; there must be one.
int ChooseWinningPrize(LivePlayer& player, const ScratchCardRewards& rewards);
/// What lies on the card, nine fields at most: the winner three times, one other twice, more once each.
std::vector<const ScratchCardReward*> GetScratchCardRewardsDisplay(const ScratchCardRewards& rewards, int winner);

/// Gives what the card has won.
PlayerCommand CreateClaimScratchCardCommand(const Grant& prize);
void AddScratchCardCommands(CommandTable& commands);

} // namespace game
