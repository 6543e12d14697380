#pragma once

#include "state/Grants.h"

namespace game {

// Subscribers get a list of rewards once per period. The experiment variant at the start of a subscription decides the
// list and the period for good.

struct PendingSubscriberGrant {
    int GrantCount = 0; // whole periods since the last reward; however many, the list is given once
    std::vector<Grant> Grants;
};
std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf);
/// Call this after giving the rewards. Advances their date by whole periods, so that a period that has begun still
/// counts.
void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now);
/// Called when a subscription starts: the next reward is due at this date. The variant selects the rewards.
void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant);

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player);
/// Return the rewards of a subscription that would start now: the variant, the list and the period.
int OfferedSubscriberRewards(const LivePlayer& player);
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player);
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player);

} // namespace game
