#pragma once

#include "ui/Features.h"

namespace game {

/// Gives a subscriber what is due. The answer tells what that was.
PlayerCommand CreateClaimSubscriberRewardsCommand(int cycleCount);
void AddSubscriptionCommands(CommandTable& commands);

} // namespace game

namespace client {

void RegisterSubscriptions(Features& features);
/// Offers a subscription: all lengths, or the one product of that name. Whether the player has subscribed.
platform::Task<bool> BeginSubscriptionSignup(std::string forcedProduct = {});
/// Gives what is due and celebrates it; nothing for others. Whether something was given.
platform::Task<bool> GiveSubscriberRewards();

} // namespace client
