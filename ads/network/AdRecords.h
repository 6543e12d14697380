#pragma once

#include "analytics/Stats.h"
#include "platform/devices/AdNetwork.h"
#include "state/Commands.h"

namespace game {

// Commands that record how many ads the player has seen today and what they paid.

PlayerCommand CreateIncrementDailyAdsCommand(platform::AdFormat format);
/// Records the CPM of an ad view, in dollars. `category` is "itt" (interstitial), "rv" (rewarded video) or "banner".
PlayerCommand CreateLogAdRevenueCommand(std::string category, float observedCPM, bool isHighCPM);
/// Counts a high-CPM ad that was loaded.
PlayerCommand CreateLogHighCPMCommand(bool isRV);
/// Counts a high-CPM ad that the player has seen.
PlayerCommand CreateLogHighCPMAdSeenCommand(bool isRV);
/// Records whether a high-CPM interstitial could be loaded.
PlayerCommand CreateLogIttQualityCommand(bool successful);
void AddAdRecordCommands(CommandTable& commands);

} // namespace game

namespace client {

/// One ad that the player sees.
struct SeenAd {
    platform::AdFormat Format;
    std::string Unit, StatsName, AppKey = {}; // as in AdSettings
    platform::AdInfo Info = {};
    StatsProps Properties = {}; // more properties for analytics, such as the trigger
};
/// Reports the revenue of a view to analytics and the player's record; call it once for each view. Implausible revenue
/// is only logged.
void RecordPaidView(const SeenAd& ad);
/// Counts a click on the ad; call it once for each view.
void LogClick(const SeenAd& ad);

/// Adds the properties of an ad, or of a load error, for analytics.
void AddProperties(StatsProps& properties, const platform::AdInfo& info);
void AddProperties(StatsProps& properties, const platform::DeviceError& error);
/// Describes for analytics why a unit failed to load.
StatsProps DescribeFailedLoad(const std::string& unit, const platform::DeviceError& error);
/// Adds the player's average CPM over the last 1, 3, 5 and 10 views of this category.
void AddAverageCpms(StatsProps& properties, const std::string& category, bool isHighCpm);

} // namespace client
