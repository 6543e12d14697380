#include "state/SubscriberRewards.h"

#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Purchases.h"
#include "state/Tuning.h"

namespace game {

using std::chrono::seconds;

namespace {

/// Name of the flag that stores the experiment variant at the start of the subscription.
constexpr const char* startVariantFlag = "subscriber_rewards_variant";

int SubscribedVariant(const Player& player) { return GetFlag(player, startVariantFlag, 0); }

/// Returns the key of the variant's rewards in the tuning data; an empty key for the default rewards.
std::string DetailsKey(int variant) {
    switch (variant) {
    case 0: return {};
    case 1: return "100_coins";
    case 2: return "daily";
    default: logger.Error("Unknown Variant {} for SubscriptionNewRewards, using default rewards", variant); return {};
    }
}

SubscriberRewardGrantDetails GetSubscriberRewardGrantDetails(const LivePlayer& player, int variant) {
    const GlobalTuningComponent& tuning = Tuning(player);
    if (const std::string key = DetailsKey(variant); !key.empty()) {
        const auto entry = tuning.subscriber_reward_grant_details().find(key);
        if (entry != tuning.subscriber_reward_grant_details().end()) return entry->second;
        logger.Error("Failed to look up a SubscriberRewardGrantDetails with key {} - returning null. This either means "
                     "the player has bad data or we deleted a grantDetails from tuning that this user is still "
                     "subscribed to",
                     key);
    }
    SubscriberRewardGrantDetails defaultDetails;
    defaultDetails.set_grant_list(tuning.subscriber_reward_grant_list());
    defaultDetails.set_grant_frequency_seconds(tuning.subscriber_reward_grant_frequency_seconds());
    return defaultDetails;
}

std::vector<Grant> GrantsOf(const LivePlayer& player, int variant) {
    const int etid = GetSubscriberRewardGrantDetails(player, variant).grant_list();
    const auto* list = FindComponent<GrantListComponent>(player, etid);
    if (!list) return {};
    return GetFlattenedAndOtherGrants(std::vector<Grant>(list->grants().begin(), list->grants().end()));
}

} // namespace

int OfferedSubscriberRewardsVariant(const LivePlayer& player) {
    return GetExperimentVariant(player, ExperimentNames::SubNewRewards);
}

std::vector<Grant> GetSubscriberGrants(const LivePlayer& player) { return GrantsOf(player, SubscribedVariant(player)); }
std::vector<Grant> GetSubscriptionOfferedGrants(const LivePlayer& player) {
    return GrantsOf(player, OfferedSubscriberRewardsVariant(player));
}
int GetSubscriberRewardGrantFrequencySeconds(const LivePlayer& player) {
    return GetSubscriberRewardGrantDetails(player, SubscribedVariant(player)).grant_frequency_seconds();
}
int GetSubscriberRewardGrantFrequencySecondsOffered(const LivePlayer& player) {
    return GetSubscriberRewardGrantDetails(player, OfferedSubscriberRewardsVariant(player)).grant_frequency_seconds();
}

std::optional<PendingSubscriberGrant> CheckForSubscriberGrants(const LivePlayer& player, Time asOf) {
    if (!IsSubscriber(player)) return {};
    std::int64_t duePeriods = 1; // a new subscriber gets the first reward immediately
    if (player.record.has_subscriber_rewards()) {
        const Time lastRewardDate = ToTime(player.record.subscriber_rewards().last_reward_date());
        const int period = GetSubscriberRewardGrantFrequencySeconds(player);
        duePeriods = period > 0 ? std::chrono::duration_cast<seconds>(asOf - lastRewardDate).count() / period : 0;
        // If the last reward is dated two or more periods in the future, the clock was wrong at that time. The next
        // reward is then due now.
        if (duePeriods < -1) duePeriods = 1;
    }
    if (duePeriods < 1) return {};
    return PendingSubscriberGrant{int(duePeriods), GetSubscriberGrants(player)};
}

void ApplySubscriberRewards(LivePlayer& player, int cycleCount, Time now) {
    if (cycleCount < 0) {
        logger.Error("Tried to apply subscriber rewards with a negative cycle");
        return;
    }
    const bool isFirst = !player.record.has_subscriber_rewards();
    auto& lastRewardDate = *player.record.mutable_subscriber_rewards()->mutable_last_reward_date();
    const std::int64_t period = GetSubscriberRewardGrantFrequencySeconds(player);
    lastRewardDate = ToTimestamp(
        isFirst || ToTime(lastRewardDate) > now ? now : ToTime(lastRewardDate) + seconds(cycleCount * period));
}

void SetSubscriberRewardClaimableOnDate(LivePlayer& player, Time claimableDate, int variant) {
    (*player.record.mutable_flags())[startVariantFlag] = variant;
    *player.record.mutable_subscriber_rewards()->mutable_last_reward_date() =
        ToTimestamp(claimableDate - seconds(GetSubscriberRewardGrantFrequencySeconds(player)));
}

} // namespace game
