#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How often an interstitial may come: after so many turns or so many seconds, whichever is first. 0 is never.
struct AdTuning {
    int Steps = 0, Interval = 0;
    std::string Label;
    /// Why one came, for analytics.
    std::string Describe() const { return fmt::format("{} - {} or {}s", Label, Steps, Interval); }
};

enum class PlayLevel { Low, Medium, High };

/// The pace that the makers set for all players from afar. While they set none, the content record paces
/// interstitials.
class AdFrequency {
public:
    void Load(const json::object& section);

    bool RunTimeFrequencyEnabled() const { return isOn; }
    /// By the turns of today, and by those of all days.
    PlayLevel GetEngagementLevel(const game::Player& player) const;
    PlayLevel GetProgressionLevel(const game::Player& player) const;
    /// Whether the next interstitial is due. One that pays well may be due at once.
    bool ShouldShowRuntimeAd(const game::LivePlayer& player, platform::Time now, bool isHighCpmReady) const;

private:
    bool isOn = false;
    int minDailyInterstitialViews = 0;
    std::vector<std::int32_t> engagementThresholds, progressionThresholds;
};

/// By the player's experiments, and by how much he plays.
AdTuning GetPlayerAdTuning(const game::LivePlayer& player);
AdTuning GetPlayerHighCPMAdTuning();
bool ShouldShowHighCPMRuntimeAd(const game::Player& player, platform::Time now);
/// Whether an interstitial that pays well may come at any time.
bool AreHighCpmAdsAggressive(const game::LivePlayer& player);

} // namespace client
