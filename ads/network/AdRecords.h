#pragma once

#include "analytics/Stats.h"
#include "platform/devices/AdNetwork.h"
#include "state/Commands.h"

namespace game {

// What the player's record keeps of ads: how many he has seen today, and what they were worth.

PlayerCommand CreateIncrementDailyAdsCommand(platform::AdFormat format);
/// What a thousand views like this one would pay, in dollars: for "itt", "rv" or "banner".
PlayerCommand CreateLogAdRevenueCommand(std::string category, float observedCPM, bool isHighCPM);
/// An ad that pays well was loaded.
PlayerCommand CreateLogHighCPMCommand(bool isRV);
/// The player has seen one.
PlayerCommand CreateLogHighCPMAdSeenCommand(bool isRV);
/// Whether there was an interstitial that pays well when one was wanted.
PlayerCommand CreateLogIttQualityCommand(bool successful);
void AddAdRecordCommands(CommandTable& commands);

} // namespace game

namespace client {

/// One ad that the player sees.
struct SeenAd {
    platform::AdFormat Format;
    std::string Unit, StatsName, AppKey = {}; // as the settings have them
    platform::AdInfo Info = {};
    StatsProps Properties = {}; // of its own: what led to it, how large it was
};
/// An advertiser has paid for it: tells everybody who counts that, once for each view. What nobody pays is logged
/// instead.
void RecordPaidView(const SeenAd& ad);
/// The player has tapped on it: once for each view.
void CountClick(const SeenAd& ad);

/// The one way in which analytics hears of an ad.
void AddFacts(StatsProps& properties, const platform::AdInfo& info);
void AddFacts(StatsProps& properties, const platform::DeviceError& error);
/// Why a unit had no ad.
StatsProps DescribeFailedLoad(const std::string& unit, const platform::DeviceError& error);
/// What ads like these have paid for this player: the averages of some views.
void AddAverages(StatsProps& properties, const std::string& category, bool isHighCpm);

} // namespace client
