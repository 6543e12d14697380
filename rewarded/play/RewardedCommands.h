#pragma once

#include "state/Commands.h"

namespace game {

/// Name and address for the next time that the player has something paid out.
PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name);
/// He has seen that the offer is his.
PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId);
/// The service knows him: from now on the game waits for it when it starts.
PlayerCommand CreateRewardedAppInitCommand();
void AddRewardedPlayCommands(CommandTable& commands);

} // namespace game
