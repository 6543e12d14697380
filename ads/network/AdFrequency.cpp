#include "ads/network/AdFrequency.h"

#include "app/util/Lists.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"

namespace client {

using game::GetExperimentVariant;
using platform::Time;

namespace {

constexpr int any = std::numeric_limits<int>::max();

/// A row of a frequency table. The first row applies that allows the player's number of turns, both in all and today.
struct Pace {
    int maxTurns, maxTurnsToday; // maximum turns in all, and today
    int steps, interval;
    const char* label;
};
constexpr Pace control[] = {
    {14, 4, 7, 420, "Control- UpperLeft"},     {49, 4, 3, 180, "Control- UpperCenter"},
    {any, 4, 3, 180, "Control- UpperRight"},   {14, 10, 7, 420, "Control- MiddleLeft"},
    {49, 10, 3, 180, "Control- MiddleCenter"}, {any, 10, 3, 120, "Control- MiddleRight"},
    {14, any, 7, 420, "Control- BottomLeft"},  {49, any, 3, 180, "Control- BottomCenter"},
    {any, any, 2, 90, "Control- BottomRight"},
};
constexpr Pace variantOne[] = {
    {4, any, 3, 300, "Variant 1 - FarLeft"},
    {14, any, 7, 600, "Variant 1 - Left"},
    {49, any, 3, 180, "Variant 1 - Right"},
    {any, any, 2, 90, "Variant 1 - FarRight"},
};
constexpr Pace variantTwo[] = {
    {14, any, 5, 600, "Variant 2 - FarLeft"},
    {any, any, 2, 90, "Variant 2 - FarRight"},
};
constexpr Pace frequency06One[] = {
    {1, any, 1, 60, "ITT Frequency 06 Left Col - 1"},
    {14, any, 10, 600, "ITT Frequency 06 Middle Col - 1"},
    {any, 1, 1, 60, "ITT Frequency 06 - 1 Right Col Top Row"},
    {any, any, 3, 180, "ITT Frequency 06 - 1 Right Col Bottom Row"},
};
constexpr Pace frequency06Two[] = {
    {1, 1, 1, 60, "ITT Frequency 06 - 2 Top Left"},          {15, 1, 1, 60, "ITT Frequency 06 - 2 Top Center"},
    {any, 1, 1, 60, "ITT Frequency 06 - 2 Top Right"},       {1, 15, 7, 420, "ITT Frequency 06 - 2 Middle Left"},
    {15, 15, 3, 180, "ITT Frequency 06 - 2 Middle Center"},  {any, 15, 3, 180, "ITT Frequency 06 - 2 Middle Right"},
    {1, any, 7, 420, "ITT Frequency 06 - 2 Bottom Left"},    {15, any, 3, 180, "ITT Frequency 06 - 2 Bottom Center"},
    {any, any, 3, 180, "ITT Frequency 06 - 2 Bottom Right"},
};
constexpr Pace frequency06Else[] = {{any, any, 2, 90, ""}};

AdTuning Choose(std::span<const Pace> paces, int turns, int today) {
    const auto row = std::ranges::find_if(
        paces, [&](const Pace& pace) { return turns <= pace.maxTurns && today <= pace.maxTurnsToday; });
    return {row->steps, row->interval, row->label};
}

/// Counts the valid buckets; a complete set has six.
int CountBuckets(const std::string& country, const json::object& buckets) {
    constexpr std::string_view names[] = {"LowProgression", "MediumProgression", "HighProgression",
                                          "LowEngagement",  "MediumEngagement",  "HighEngagement"};
    int count = 0;
    for (const auto& [name, value] : buckets) {
        const json::object* bucket = value.if_object();
        if (!bucket)
            logger.Error("Failed to parse bucket settings for {}", std::string_view(name));
        else if (SafeGetInt(*bucket, "Steps") <= 0 || SafeGetInt(*bucket, "Interval") <= 0)
            logger.Error("Failed to parse tuning set for {} tuning was invalid", std::string_view(name));
        else if (!Contains(names, std::string_view(name)))
            logger.Error("Unknown bucket type {} of {}", std::string_view(name), country);
        else
            ++count;
    }
    return count;
}

PlayLevel LevelOf(int turns, const std::vector<std::int32_t>& thresholds, int medium, int high) {
    if (turns >= (thresholds.size() > 2 ? thresholds[2] : high)) return PlayLevel::High;
    return turns < (thresholds.size() > 1 ? thresholds[1] : medium) ? PlayLevel::Low : PlayLevel::Medium;
}

} // namespace

void AdFrequency::Load(const json::object& section) {
    constexpr int allBuckets = 6;
    minDailyInterstitialViews = SafeGetInt(section, "MinDailyInterstitialViews", -1);
    engagementThresholds = SafeGetIntList(section, "EngagementThresholds");
    progressionThresholds = SafeGetIntList(section, "ProgressionThresholds");
    isOn = false;
    const json::object* countries = SafeGetDict(section, "Buckets");
    for (const auto& [country, value] : countries ? *countries : json::object()) {
        if (!value.is_object()) {
            logger.Error("Failed to parse runtime ad tuning for {}", std::string_view(country));
            continue;
        }
        const int count = CountBuckets(std::string(country), value.get_object());
        if (country != "Default") continue;
        isOn = count == allBuckets;
        if (!isOn)
            logger.Error("Disabling runtime ads as we did not correctly map all progression and engagement buckets");
    }
}

PlayLevel AdFrequency::GetEngagementLevel(const game::Player& player) const {
    return LevelOf(player.daily_turns_completed(), engagementThresholds, 4, 10);
}
PlayLevel AdFrequency::GetProgressionLevel(const game::Player& player) const {
    return LevelOf(player.turns_completed(), progressionThresholds, 25, 100);
}

AdTuning GetPlayerAdTuning(const game::LivePlayer& player) {
    const int turns = player.record.turns_completed(), today = player.record.daily_turns_completed();
    if (GetExperimentVariant(player, ExperimentNames::InterstitialFrequency05) == 2)
        return {0, 120, "ITT Frequency 06"};
    if (const int variant = GetExperimentVariant(player, ExperimentNames::InterstitialFrequency06); variant > 0) {
        const std::span<const Pace> paces = variant == 1   ? std::span<const Pace>(frequency06One)
                                            : variant == 2 ? std::span<const Pace>(frequency06Two)
                                                           : std::span<const Pace>(frequency06Else);
        return Choose(paces, game::TotalTurnsAndFTUETurns(player), today);
    }
    switch (GetExperimentVariant(player, ExperimentNames::InterstitialFrequency03)) {
    case 1: return Choose(variantOne, turns, today);
    case 2: return Choose(variantTwo, turns, today);
    default: return Choose(control, turns, today);
    }
}

AdTuning GetPlayerHighCPMAdTuning() { return {3, 120, "HighCPM"}; }

bool AreHighCpmAdsAggressive(const game::LivePlayer& player) {
    if (GetExperimentVariant(player, ExperimentNames::HighCpmIttAggressive) > 0) return true;
    const int variant = GetExperimentVariant(player, ExperimentNames::HighCpmIttAggressive02);
    return variant == 1 || (variant == 2 && game::CountStartedMatches(player) > game::Newcomer::NoAdsOrPowerUps);
}

bool AdFrequency::ShouldShowRuntimeAd(const game::LivePlayer& player, Time now, bool isHighCpmReady) const {
    constexpr auto cooldownAfterVideo = std::chrono::seconds(120);
    const game::Player& record = player.record;
    if (GetExperimentVariant(player, ExperimentNames::RvIttCooldown) > 0 && record.has_ads_last_rv_timestamp() &&
        now - game::ToTime(record.ads_last_rv_timestamp()) < cooldownAfterVideo)
        return false;
    if (minDailyInterstitialViews > 0 && record.ads_daily_interstitial_count() < minDailyInterstitialViews) {
        logger.Info("Player is beneath min interstitial count, force an ad");
        return true;
    }
    if (isHighCpmReady && AreHighCpmAdsAggressive(player)) return true;
    const AdTuning tuning = GetPlayerAdTuning(player);
    if (tuning.Steps > 0 && record.turns_completed() - record.ads_last_forced_step_count() >= tuning.Steps) return true;
    if (!record.has_ads_last_forced_timestamp()) return true;
    return tuning.Interval > 0 &&
           now - game::ToTime(record.ads_last_forced_timestamp()) >= std::chrono::seconds(tuning.Interval);
}

bool ShouldShowHighCPMRuntimeAd(const game::Player& player, Time now) {
    const AdTuning tuning = GetPlayerHighCPMAdTuning();
    return player.turns_completed() - player.highcpm_ads_last_forced_step_count() >= tuning.Steps ||
           !player.has_highcpm_ads_last_forced_timestamp() ||
           now - game::ToTime(player.highcpm_ads_last_forced_timestamp()) >= std::chrono::seconds(tuning.Interval);
}

} // namespace client
