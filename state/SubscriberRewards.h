#pragma once

#include "state/Grants.h"

namespace game {

// Rewards that subscribers get once per period. The experiment variant at the start of a subscription decides the
// rewards and the length of the period. They stay the same as long as the subscription runs.

struct PendingSubscriberGrant {
    /// Number of whole periods that have passed since the last reward; 1 for a new subscriber. ApplySubscriberRewards
    /// needs it. However many periods have passed, the player gets the rewards in `Grants` only once.
    int GrantCount = 0;
    std::vector<Grant> Grants;
};
std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf);
/// Records that the rewards have been given. The date of the last reward advances by `cycleCount` whole periods, so the
/// time that has already passed in the current period still counts.
void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now);
/// Call this when a subscription starts. The first reward can be claimed from `claimableDate` on. `variant` is the
/// experiment variant that decides the rewards for as long as the subscription runs.
void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant);

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player);
/// These functions describe the rewards that a subscription would have if it started now. They return the experiment
/// variant that decides the rewards, the rewards themselves, and the seconds from one reward to the next.
int OfferedSubscriberRewardsVariant(const LivePlayer& player);
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player);

} // namespace game
