#include "state/AdRevenue.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Requirements.h"
#include "state/Tuning.h"

namespace game {

using client::StatsAction;
using client::StatsProp;

namespace {

/// `milestoneDollars` is the ad revenue between two reports to analytics. If a single ad view reports more than
/// `maxRevenuePerView`, also in dollars, the value is implausible and ignored.
constexpr double milestoneDollars = .5, maxRevenuePerView = 10;
constexpr int defaultNumFauxItt = 5;

/// Name of the flag that stores the player's unused ad-free minutes while a subscription is active.
constexpr const char* storedAdFreeMinutesFlag = "ad_free_minutes_kept";

void RecordAdRevenueDetailed(LivePlayer& player, const std::string& categoryName, float observedCPM, Time now) {
    auto& records = *(*player.record.mutable_ad_revenue_records())[categoryName].mutable_records();
    AdRevenueRecord& record = *records.Add();
    record.set_observed_cpm(observedCPM);
    *record.mutable_recorded_on() = ToTimestamp(now);
    const auto& configuration = client::ServiceLocator::RemoteConfiguration;
    const int maxSamples = std::max(configuration ? configuration->GetInt("ad_cpm_samples", 50) : 50, 0);
    if (records.size() > maxSamples) records.DeleteSubrange(0, records.size() - maxSamples);
}

const AdTuningComponent& AdTuning(const LivePlayer& player, int etid) {
    const auto* tuning = FindComponent<AdTuningComponent>(player, etid);
    return tuning ? *tuning : AdTuningComponent::default_instance();
}

} // namespace

void TrackAdsRevenue(LivePlayer& player, double rev) {
    if (!std::isfinite(rev) || rev <= 0 || rev > maxRevenuePerView) {
        logger.Warn("An ad reported an implausible revenue of {} dollars", rev);
        return;
    }
    const double before = player.record.lifetime_ads_rev_dollars(), after = before + rev;
    player.record.set_lifetime_ads_rev_dollars(after);

    const int crossedMilestones = int(std::floor(after / milestoneDollars) - std::floor(before / milestoneDollars));
    for (int i = 0; i < crossedMilestones; ++i) {
        if (i == 0 && GetFlag(player, "ad_rev_milestone_unique", 0) == 0) {
            (*player.record.mutable_flags())["ad_rev_milestone_unique"] = 1;
            client::Stats::Count(StatsAction::ad_rev_50_cents_unique);
            FeatureHooks::LogAdsMilestone(true);
        }
        client::Stats::Count(StatsAction::ad_rev_milestone,
                             {{StatsProp::currency, std::string("USD")}, {StatsProp::value, milestoneDollars}});
        FeatureHooks::LogAdsMilestone(false);
    }
    platform::WrapErrors(client::Enqueue(CreateDummyCommand())); // saves the changed record
}

void RecordAdRevenue(LivePlayer& player, const std::string& categoryName, float observedCPM, Time now, bool isHighCPM) {
    if (categoryName != "banner")
        RecordAdRevenueDetailed(player, categoryName + (isHighCPM ? "_high" : "_default"), observedCPM, now);
    RecordAdRevenueDetailed(player, categoryName, observedCPM, now);
}

float GetAverageCPM(const Player& player, const std::string& categoryName, int maxSamples) {
    const auto entry = player.ad_revenue_records().find(categoryName);
    if (entry == player.ad_revenue_records().end() || entry->second.records().empty()) return 0;
    const auto& records = entry->second.records();
    const int count = std::min(std::max(maxSamples, 1), records.size());
    float sum = 0;
    for (int i = 0; i < count; ++i) sum += records[i].observed_cpm();
    return sum / float(count);
}

void LogIttFeedback(LivePlayer& player, bool success) {
    Player& record = player.record;
    const int scoreBefore = record.itt_quality_score_init() ? record.itt_quality_score() : 100;
    record.set_itt_quality_score_init(true);
    record.set_itt_quality_score(std::clamp(scoreBefore + (success ? 4 : -2), 0, 100));
}

bool HasEverLoadedHighCPM(const Player& player) {
    return player.high_cpm_itt_load_count() + player.high_cpm_rv_load_count() > 0;
}

int GetNumFauxItt(const LivePlayer& player, Time now) {
    for (const FauxIttTuning& option : Tuning(player).faux_itt_tuning())
        if (CheckRequirements(option.requirements(), player, now)) return option.num_faux_itt();
    return defaultNumFauxItt;
}

bool AreAdsDisabled(const Player& player) { return AreAdsDisabledReason(player) || IsSubscriber(player); }
bool IsAdFree(const Player& player, Time now) {
    return player.has_ad_free_date() && ToTime(player.ad_free_date()) > now;
}
void AddAdFreeTime(LivePlayer& player, int minutes, Time now) {
    auto& flags = *player.record.mutable_flags();
    if (IsSubscriber(player)) {
        flags[storedAdFreeMinutesFlag] += minutes;
        return;
    }
    const Time start = std::max(now, ToTime(player.record.ad_free_date()));
    *player.record.mutable_ad_free_date() = ToTimestamp(start + std::chrono::minutes(minutes));
    flags[Flag_AdFreePrompt] = 1;
}
void StoreAdFreeTime(LivePlayer& player, Time now) {
    if (!IsAdFree(player, now)) return;
    const auto remaining = std::chrono::ceil<std::chrono::minutes>(ToTime(player.record.ad_free_date()) - now);
    (*player.record.mutable_flags())[storedAdFreeMinutesFlag] += int(remaining.count());
    *player.record.mutable_ad_free_date() = ToTimestamp(now);
}
int StoredAdFreeMinutes(const Player& player) { return GetFlag(player, storedAdFreeMinutesFlag, 0); }
std::vector<PlayerCommand> CreateStartStoredAdFreeTimeCommands(const Player& player) {
    return {CreateSetFlagCommand(storedAdFreeMinutesFlag, 0),
            CreateRewardGrantsCommand({MakeGrant(ExtendAdFreeGrant, 0, StoredAdFreeMinutes(player))},
                                      GrantContextType::Subscription)};
}
bool SeesAds(const Player& player, Time now) {
    return client::GameConstants::AreAdsEnabled && !AreAdsDisabled(player) && !IsAdFree(player, now);
}
std::optional<std::string> AreAdsDisabledReason(const Player& player) {
    if (GetCounterValue(player, "admin_ads_disabled") <= 0) return {};
    return "admin_disabled";
}

const AdTuningComponent& ForcedInterstitialTuning(const LivePlayer& player) {
    return AdTuning(player, KnownETs::InterstitialAdEtid);
}
const AdTuningComponent& AdBarTuning(const LivePlayer& player) { return AdTuning(player, KnownETs::MainAdBarEtid); }

const AdLadderState* GetAdLadderState(const Player& player, int ladderEtid) {
    const auto entry = player.ad_ladders().find(ladderEtid);
    return entry == player.ad_ladders().end() ? nullptr : &entry->second;
}

int GetAdLadderTier(const LivePlayer& player, int ladderEtid, Time now) {
    const AdLadderState* state = GetAdLadderState(player, ladderEtid);
    const auto* ladder = FindComponent<AdLadderComponent>(player, ladderEtid);
    if (!state || !ladder || !state->has_begin_claim_time()) return 0;
    const std::chrono::seconds duration(ladder->duration_seconds());
    const auto elapsed = now - ToTime(state->begin_claim_time());
    // A start far in the future was stored while the clock was wrong, so the ladder counts as expired.
    const bool isOver = elapsed >= duration || elapsed < -duration;
    return isOver ? 0 : state->current_tier();
}

} // namespace game
