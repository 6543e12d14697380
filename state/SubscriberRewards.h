#pragma once

#include "state/Grants.h"

namespace game {

// Subscribers get a list of rewards once per period. Which list and period is decided when a subscription starts, by
// the experiment that then runs, and stays like that.

struct PendingSubscriberGrant {
    int GrantCount = 0; // whole periods since the last reward; however many, the list is given once
    std::vector<Grant> Grants;
};
std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf);
/// After the rewards were given: moves on by whole periods, so that the rest of a period counts for the next.
void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now);
/// A subscription starts: the first reward is due at this date. The variant is that of the rewards that came with it.
void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant);

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player);
/// What a subscription would bring that starts now: the variant, and what is in it.
int OfferedSubscriberRewards(const LivePlayer& player);
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player);

} // namespace game
