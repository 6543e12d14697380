#pragma once

#include "state/Commands.h"

namespace game {

/// Stores the name and e-mail address that the player has entered, to fill in the form for the next payout.
PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name);
/// Records that the game has shown the player the payment for the offer.
PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId);
/// Records that the service has registered the player. From then on, each start of the game waits for the service's
/// response, so that the home screen can show the player's balance.
PlayerCommand CreateRewardedAppInitCommand();
void AddRewardedPlayCommands(CommandTable& commands);

} // namespace game
