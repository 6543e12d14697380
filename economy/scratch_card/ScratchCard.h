#pragma once

#include "state/Commands.h"

namespace game {

using ScratchCardRewards = google::protobuf::RepeatedPtrField<ScratchCardReward>;

/// Draws the index of the winning reward, using the player's random numbers. `rewards` must not be empty.
int ChooseWinningPrize(LivePlayer& player, const ScratchCardRewards& rewards);
/// Returns the prizes for the fields of the card, at most nine. The winning prize appears three times, another one
/// twice, and the rest once each.
std::vector<const ScratchCardReward*> GetScratchCardRewardsDisplay(const ScratchCardRewards& rewards, int winner);

/// Grants the prize of the card.
PlayerCommand CreateClaimScratchCardCommand(const Grant& prize);
void AddScratchCardCommands(CommandTable& commands);

} // namespace game
