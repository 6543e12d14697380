#pragma once

#include "state/Commands.h"

namespace game {

/// Stores the name and e-mail address that the player has entered, to fill in the form for the next payout.
PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name);
/// Records that the game has shown the player the payment for the offer.
PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId);
/// Records that the player is registered with the service that pays players. From then on, each start of the game waits
/// for this service, so that the home screen can show the balance.
PlayerCommand CreateRewardedAppInitCommand();
void AddRewardedPlayCommands(CommandTable& commands);

} // namespace game
