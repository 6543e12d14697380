#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// Gives a subscriber what is due. The answer tells what that was.
PlayerCommand CreateClaimSubscriberRewardsCommand(int cycleCount);
void AddSubscriptionCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// The three lengths that this player is offered, and how many days of free coins their gifts are worth.
struct OfferedSubscriptions {
    int Weekly = 0, Monthly = 0, Annual = 0, BannerMultiplier = 0;
};
OfferedSubscriptions GetOfferedSubscriptions();
/// The one that the player has now.
struct OwnSubscription {
    int Etid = 0;
    platform::Time EndsAt;
};
std::optional<OwnSubscription> FindOwnSubscription();

void RegisterSubscriptions(Features& features);
/// Offers a subscription to who has none: all lengths, or the one product of that name. Whether the player has
/// subscribed.
platform::Task<bool> BeginSubscriptionSignup(std::string forcedProduct = {});
/// Begins to subscribe after a tap: says when the store is closed.
platform::Task<bool> SubscribeOnTap(std::string forcedProduct = {});
/// From home the way leads on to the frames.
platform::Task<void> SubscribeAtHome();
/// Offers it once more to somebody whose subscription has ended. Whether he has subscribed.
platform::Task<bool> OfferRenewal(int productEtid);
/// Gives what is due and celebrates it; nothing for others. Whether something was given.
platform::Task<bool> GiveSubscriberRewards(bool isSystemDialog = false);

} // namespace client
