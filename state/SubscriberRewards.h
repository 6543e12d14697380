#pragma once

#include "state/Grants.h"

namespace game {

// Rewards that subscribers get once per period. The experiment variant at the start of a subscription decides the
// rewards and the length of the period. They stay the same as long as the subscription runs.

struct PendingSubscriberGrant {
    /// Number of whole periods since the last reward; 1 for a new subscriber. The rewards are given only once, even
    /// after several periods.
    int GrantCount = 0;
    std::vector<Grant> Grants;
};
std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf);
/// Records that the rewards have been given. The date of the last reward advances by `cycleCount` whole periods, so the
/// time that has already passed in the current period still counts.
void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now);
/// Sets the date of the next reward when a subscription starts. `variant` is the experiment variant that selects the
/// rewards.
void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant);

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player);
/// The rewards of a subscription that would start now: the experiment variant, the rewards, and the period in seconds.
int OfferedSubscriberRewardsVariant(const LivePlayer& player);
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player);

} // namespace game
