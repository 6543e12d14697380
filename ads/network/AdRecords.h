#pragma once

#include "analytics/Stats.h"
#include "platform/devices/AdNetwork.h"
#include "state/Commands.h"

namespace game {

// Commands that record the player's ad views, their revenue, and whether high-CPM ads could be loaded.

PlayerCommand CreateIncrementDailyAdsCommand(platform::AdFormat format);
/// Records the CPM of an ad view: its revenue in dollars, times a thousand. `category` is "itt" (interstitial), "rv"
/// (rewarded video) or "banner".
PlayerCommand CreateLogAdRevenueCommand(std::string category, float observedCPM, bool isHighCPM);
/// Counts a high-CPM ad that was loaded. `isRV` is true for a rewarded video.
PlayerCommand CreateLogHighCPMCommand(bool isRV);
/// Counts a high-CPM ad that the player has seen. `isRV` is true for a rewarded video.
PlayerCommand CreateLogHighCPMAdSeenCommand(bool isRV);
/// Records whether a high-CPM interstitial could be loaded. This changes the player's ad quality score.
PlayerCommand CreateLogIttQualityCommand(bool successful);
void AddAdRecordCommands(CommandTable& commands);

} // namespace game

namespace client {

/// An ad that the player sees or has just seen.
struct ShownAdInfo {
    platform::AdFormat Format;
    std::string Unit, StatsName, AppKey = {}; // the ad unit; its name and the app key are for analytics
    platform::AdInfo Info = {};
    StatsProps Properties = {}; // further properties for analytics, such as what triggered the ad
};
/// Counts a view of an ad, and reports its revenue to analytics. Call this once for each view.
void RecordAdRevenueOfView(const ShownAdInfo& ad);
/// Reports a click on the ad to analytics. Call this only for the first click on each view.
void LogClick(const ShownAdInfo& ad);

/// Adds the analytics properties of an ad.
void AddProperties(StatsProps& properties, const platform::AdInfo& info);
/// Adds the analytics properties of an error. Does nothing if the error is empty.
void AddProperties(StatsProps& properties, const platform::DeviceError& error);
/// Returns analytics properties that tell why no ad could be loaded for an ad unit.
StatsProps DescribeFailedLoad(const std::string& unit, const platform::DeviceError& error);
/// Adds the average CPM of the player's oldest 1, 3, 5 and 10 recorded views in this category. `isHighCpm` selects the
/// views of high-CPM ads, or those of all other ads.
void AddAverageCpms(StatsProps& properties, const std::string& category, bool isHighCpm);

} // namespace client
