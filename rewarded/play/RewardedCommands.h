#pragma once

#include "state/Commands.h"

namespace game {

/// Stores the name and e-mail address that the player has entered, to fill in the form for the next payout.
PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name);
/// Records that the game has shown the player the payment for the offer.
PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId);
/// After this command, each start of the game waits for the service's response.
PlayerCommand CreateRewardedAppInitCommand();
void AddRewardedPlayCommands(CommandTable& commands);

} // namespace game
