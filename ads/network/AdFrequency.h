#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How often interstitials are shown: after this many turns or seconds, whichever comes first. 0 disables a condition.
struct AdTuning {
    int Steps = 0, Interval = 0;
    std::string Label;
    /// Describes the reason for an interstitial, for analytics.
    std::string Describe() const { return fmt::format("{} - {} or {}s", Label, Steps, Interval); }
};

enum class PlayLevel { Low, Medium, High };

/// The ad frequency from the remote configuration. Without one, the `ad_tuning` of the content record paces
/// interstitials.
class AdFrequency {
public:
    void Load(const json::object& section);

    bool RunTimeFrequencyEnabled() const { return isEnabled; }
    /// Engagement depends on today's turns, progression on all turns.
    PlayLevel GetEngagementLevel(const game::Player& player) const;
    PlayLevel GetProgressionLevel(const game::Player& player) const;
    /// Whether the next interstitial is due. Under an experiment, it is due as soon as a high-CPM ad is ready.
    bool ShouldShowRuntimeAd(const game::LivePlayer& player, platform::Time now, bool isHighCpmReady) const;

private:
    bool isEnabled = false;
    int minDailyInterstitialViews = 0;
    std::vector<std::int32_t> engagementThresholds, progressionThresholds;
};

/// Chooses the frequency by the player's experiments and number of turns.
AdTuning GetPlayerAdTuning(const game::LivePlayer& player);
AdTuning GetPlayerHighCPMAdTuning();
bool ShouldShowHighCPMRuntimeAd(const game::Player& player, platform::Time now);
/// Whether high-CPM interstitials ignore the usual frequency.
bool AreHighCpmAdsAggressive(const game::LivePlayer& player);

} // namespace client
