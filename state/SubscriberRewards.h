#pragma once

#include "state/Grants.h"

namespace game {

// Rewards that subscribers receive regularly. The player's experiment variant at the start of the subscription decides
// which ones.

struct PendingSubscriberGrant {
    /// Number of whole periods since the last reward; 1 for the first reward. The player receives `Grants` once, not
    /// once for each period.
    int GrantCount = 0;
    std::vector<Grant> Grants;
};
std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf);
/// Records that the player has received the due reward. Pass PendingSubscriberGrant::GrantCount as `cycleCount`.
void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now);
/// Sets when a new subscriber can claim the first reward. `variant` is the experiment variant that decides the rewards
/// for as long as the subscription runs.
void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant);

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player);
/// These functions describe the rewards that a subscription would have if it started now.
int OfferedSubscriberRewardsVariant(const LivePlayer& player);
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player);

} // namespace game
