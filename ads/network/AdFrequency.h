#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How often interstitials are shown. The next one is due after `Steps` turns or `Interval` seconds, whichever comes
/// first. A value of 0 disables that condition.
struct AdTuning {
    int Steps = 0, Interval = 0;
    std::string Label;
    /// Describes for analytics why an interstitial was due.
    std::string Describe() const { return fmt::format("{} - {} or {}s", Label, Steps, Interval); }
};

enum class PlayLevel { Low, Medium, High };

/// Decides when interstitial ads are due. Disabled if its section of the remote configuration is missing or incomplete.
class AdFrequency {
public:
    void Load(const json::object& section);

    bool RunTimeFrequencyEnabled() const { return isEnabled; }
    /// GetEngagementLevel returns how much the player has played today, and GetProgressionLevel how much in total. Both
    /// count turns.
    PlayLevel GetEngagementLevel(const game::Player& player) const;
    PlayLevel GetProgressionLevel(const game::Player& player) const;
    /// Whether the next interstitial is due.
    bool ShouldShowRuntimeAd(const game::LivePlayer& player, platform::Time now, bool isHighCpmReady) const;

private:
    bool isEnabled = false;
    int minDailyInterstitialViews = 0;
    std::vector<std::int32_t> engagementThresholds, progressionThresholds;
};

/// Returns how often this player sees interstitials. That depends on experiments and on the player's number of turns.
AdTuning GetPlayerAdTuning(const game::LivePlayer& player);
AdTuning GetPlayerHighCPMAdTuning();
bool ShouldShowHighCPMRuntimeAd(const game::Player& player, platform::Time now);
/// Whether high-CPM interstitials may be shown more often than other interstitials.
bool AreHighCpmAdsAggressive(const game::LivePlayer& player);

} // namespace client
