#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// Creates a command that grants all subscriber rewards that are due. `cycleCount` is the number of rewards that the
/// caller expects. If fewer are due, the command logs an error and grants those.
PlayerCommand CreateClaimSubscriberRewardsCommand(int cycleCount);
void AddSubscriptionCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// Entity template ids of the subscriptions offered to the player. `BannerMultiplier` is the number in the offer's text
/// "Gifts worth 7 days of free coins".
struct OfferedSubscriptions {
    int Weekly = 0, Monthly = 0, Annual = 0, BannerMultiplier = 0;
};
OfferedSubscriptions GetOfferedSubscriptions();
/// The player's current subscription.
struct ActiveSubscription {
    int Etid = 0;
    platform::Time EndsAt;
};
std::optional<ActiveSubscription> FindActiveSubscription();

void RegisterSubscriptions(Features& features);
/// Offers all subscriptions, or only the product `forcedProduct`. Returns whether the player has subscribed.
platform::Task<bool> BeginSubscriptionSignup(std::string forcedProduct = {});
/// Like BeginSubscriptionSignup, but tells the player if the store is not available.
platform::Task<bool> SubscribeOnTap(std::string forcedProduct = {});
platform::Task<void> SubscribeAtHome();
/// Offers a renewal to a player whose subscription has ended. Returns whether the player has subscribed.
platform::Task<bool> OfferRenewal(int productEtid);
/// Grants and shows the subscriber rewards that are due. Returns whether there were any.
platform::Task<bool> GrantSubscriberRewards(bool isSystemDialog = false);

} // namespace client
