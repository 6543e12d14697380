#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// Creates a command that increments the number of video offers the player has seen. In an experiment, this number
/// decides which offer comes next.
PlayerCommand CreateIncrementRVPresentationCommand();
/// Creates a command that restarts the count of the turns since the player last saw the offer of the ad-free bundle.
PlayerCommand CreateAdFreeBundleViewedCommand();
/// Creates a command that records the player's answer to the video offer of DisplayW2EPrompt. If `didAccept` is true,
/// it also grants the reward.
PlayerCommand CreateClaimW2EPromptReward(bool didAccept);
void AddAdOfferCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;
struct InterstitialResult;

// --- For players who are low on coins. Each returns whether the player accepted.
platform::Task<bool> DisplayLowCoinsVideo();
/// Offers the next "low coins" package. `featureEtid` is the content record with the packages, which are offered in
/// turn.
platform::Task<bool> DisplayLowCoins(int featureEtid);

// --- Rewards for a video. Each returns whether the player accepted.
platform::Task<bool> DisplayRVOffer(int variant);
/// Offers a small gift for a video. The `ad_tuning` of the offer's content record limits how often the offer opens.
platform::Task<bool> DisplayW2EPrompt();

// --- Instead of ads
/// Opens instead of `ad`, and offers a video, a purchase or a subscription. Shows the ad if the player chooses that, or
/// does not subscribe after all. Returns whether the player watched the video or subscribed.
platform::Task<bool> DisplayVipOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayVipRvOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayTiredOfAds();
platform::Task<bool> DisplayAdFreeBundle();
bool IsAdFreeBundleForSale();
/// Returns the id of the ad-free bundle's content. There are three variants, and an experiment decides which one the
/// player gets.
int GetAdFreeBundle();
/// Whether to offer new ad-free time after the old time has ended. The offer can be repeated for a day after it was
/// first shown.
bool CanDisplayAdFreeTimeUp();
platform::Task<bool> DisplayAdFreeTimeUp();

// --- When today's free turns are used up
/// If the player has no free turns left, offers more turns for a video. Returns false if the player closes the offer,
/// and true if the player can take a turn.
platform::Task<bool> OfferFreeTurnsIfNeeded();

void RegisterAdOffers(Features& features);

} // namespace client
