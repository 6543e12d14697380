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

constexpr int noLimit = std::numeric_limits<int>::max();

/// How often ads are shown to players with up to these numbers of turns. If several rows of a table apply, the game
/// uses the first.
struct FrequencyRow {
    int maxTurns, maxTurnsToday; // limits for all turns of the player, and for today's turns
    int steps, interval;
    const char* label;
};
constexpr FrequencyRow controlTable[] = {
    {14, 4, 7, 420, "Control- UpperLeft"},
    {49, 4, 3, 180, "Control- UpperCenter"},
    {noLimit, 4, 3, 180, "Control- UpperRight"},
    {14, 10, 7, 420, "Control- MiddleLeft"},
    {49, 10, 3, 180, "Control- MiddleCenter"},
    {noLimit, 10, 3, 120, "Control- MiddleRight"},
    {14, noLimit, 7, 420, "Control- BottomLeft"},
    {49, noLimit, 3, 180, "Control- BottomCenter"},
    {noLimit, noLimit, 2, 90, "Control- BottomRight"},
};
constexpr FrequencyRow frequency03One[] = {
    {4, noLimit, 3, 300, "Variant 1 - FarLeft"},
    {14, noLimit, 7, 600, "Variant 1 - Left"},
    {49, noLimit, 3, 180, "Variant 1 - Right"},
    {noLimit, noLimit, 2, 90, "Variant 1 - FarRight"},
};
constexpr FrequencyRow frequency03Two[] = {
    {14, noLimit, 5, 600, "Variant 2 - FarLeft"},
    {noLimit, noLimit, 2, 90, "Variant 2 - FarRight"},
};
constexpr FrequencyRow frequency06One[] = {
    {1, noLimit, 1, 60, "ITT Frequency 06 Left Col - 1"},
    {14, noLimit, 10, 600, "ITT Frequency 06 Middle Col - 1"},
    {noLimit, 1, 1, 60, "ITT Frequency 06 - 1 Right Col Top Row"},
    {noLimit, noLimit, 3, 180, "ITT Frequency 06 - 1 Right Col Bottom Row"},
};
constexpr FrequencyRow frequency06Two[] = {
    {1, 1, 1, 60, "ITT Frequency 06 - 2 Top Left"},
    {15, 1, 1, 60, "ITT Frequency 06 - 2 Top Center"},
    {noLimit, 1, 1, 60, "ITT Frequency 06 - 2 Top Right"},
    {1, 15, 7, 420, "ITT Frequency 06 - 2 Middle Left"},
    {15, 15, 3, 180, "ITT Frequency 06 - 2 Middle Center"},
    {noLimit, 15, 3, 180, "ITT Frequency 06 - 2 Middle Right"},
    {1, noLimit, 7, 420, "ITT Frequency 06 - 2 Bottom Left"},
    {15, noLimit, 3, 180, "ITT Frequency 06 - 2 Bottom Center"},
    {noLimit, noLimit, 3, 180, "ITT Frequency 06 - 2 Bottom Right"},
};
constexpr FrequencyRow frequency06Else[] = {{noLimit, noLimit, 2, 90, ""}};

AdTuning ChooseFrequency(std::span<const FrequencyRow> table, int turns, int turnsToday) {
    const auto row = std::ranges::find_if(table, [&](const FrequencyRow& candidate) {
        return turns <= candidate.maxTurns && turnsToday <= candidate.maxTurnsToday;
    });
    return {row->steps, row->interval, row->label};
}

/// Returns the number of valid buckets. A bucket holds the ad frequency for one group of players, such as
/// "LowEngagement". A complete configuration has six.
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

PlayLevel GetPlayLevel(int turns, const std::vector<std::int32_t>& thresholds, int defaultMediumThreshold,
                       int defaultHighThreshold) {
    if (turns >= (thresholds.size() > 2 ? thresholds[2] : defaultHighThreshold)) return PlayLevel::High;
    return turns < (thresholds.size() > 1 ? thresholds[1] : defaultMediumThreshold) ? PlayLevel::Low
                                                                                    : PlayLevel::Medium;
}

} // namespace

void AdFrequency::Load(const json::object& section) {
    constexpr int requiredBuckets = 6;
    minDailyInterstitialViews = SafeGetInt(section, "MinDailyInterstitialViews", -1);
    engagementThresholds = SafeGetIntList(section, "EngagementThresholds");
    progressionThresholds = SafeGetIntList(section, "ProgressionThresholds");
    isEnabled = false;
    const json::object* countries = SafeGetDict(section, "Buckets");
    for (const auto& [country, value] : countries ? *countries : json::object()) {
        if (!value.is_object()) {
            logger.Error("Failed to parse runtime ad tuning for {}", std::string_view(country));
            continue;
        }
        const int count = CountBuckets(std::string(country), value.get_object());
        if (country != "Default") continue;
        isEnabled = count == requiredBuckets;
        if (!isEnabled)
            logger.Error("Disabling runtime ads as we did not correctly map all progression and engagement buckets");
    }
}

PlayLevel AdFrequency::GetEngagementLevel(const game::Player& player) const {
    return GetPlayLevel(player.daily_turns_completed(), engagementThresholds, 4, 10);
}
PlayLevel AdFrequency::GetProgressionLevel(const game::Player& player) const {
    return GetPlayLevel(player.turns_completed(), progressionThresholds, 25, 100);
}

AdTuning GetPlayerAdTuning(const game::LivePlayer& player) {
    const int turns = player.record.turns_completed(), turnsToday = player.record.daily_turns_completed();
    if (GetExperimentVariant(player, ExperimentNames::InterstitialFrequency05) == 2)
        return {0, 120, "ITT Frequency 06"};
    if (const int variant = GetExperimentVariant(player, ExperimentNames::InterstitialFrequency06); variant > 0) {
        const std::span<const FrequencyRow> table = variant == 1   ? std::span<const FrequencyRow>(frequency06One)
                                                    : variant == 2 ? std::span<const FrequencyRow>(frequency06Two)
                                                                   : std::span<const FrequencyRow>(frequency06Else);
        return ChooseFrequency(table, game::TotalTurnsAndFTUETurns(player), turnsToday);
    }
    switch (GetExperimentVariant(player, ExperimentNames::InterstitialFrequency03)) {
    case 1: return ChooseFrequency(frequency03One, turns, turnsToday);
    case 2: return ChooseFrequency(frequency03Two, turns, turnsToday);
    default: return ChooseFrequency(controlTable, turns, turnsToday);
    }
}

AdTuning GetPlayerHighCPMAdTuning() { return {3, 120, "HighCPM"}; }

bool AreHighCpmAdsAggressive(const game::LivePlayer& player) {
    if (GetExperimentVariant(player, ExperimentNames::HighCpmIttAggressive) > 0) return true;
    const int variant = GetExperimentVariant(player, ExperimentNames::HighCpmIttAggressive02);
    return variant == 1 ||
           (variant == 2 && game::CountStartedMatches(player) > game::Newcomer::MatchesWithoutAdsOrPowerUps);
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
