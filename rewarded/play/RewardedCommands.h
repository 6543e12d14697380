#pragma once

#include "state/Commands.h"

namespace game {

/// Stores the name and e-mail address, as defaults for the next payout.
PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name);
/// Records that the player has seen the payment for the offer.
PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId);
/// Records that the service knows the player. From then on the game waits for the service when it starts.
PlayerCommand CreateRewardedAppInitCommand();
void AddRewardedPlayCommands(CommandTable& commands);

} // namespace game
