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

/// One view that an advertiser has paid for.
struct PaidView {
    platform::AdFormat Format;
    std::string Unit, StatsName;
    bool IsHighCpm = false;
    platform::AdInfo Info;
    StatsProps Properties = {}; // of its own: what led to it, how large it was
};
/// Tells everybody who counts it, once for each view. What nobody pays is logged instead.
void RecordPaidView(const PaidView& view);

/// The one way in which analytics hears of an ad.
void AddFacts(StatsProps& properties, const platform::AdInfo& info);
void AddFacts(StatsProps& properties, const platform::DeviceError& error);
/// What ads like these have paid for this player: the averages of some views.
void AddAverages(StatsProps& properties, const std::string& category, bool isHighCpm);

} // namespace client
