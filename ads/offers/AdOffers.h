#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// Counts the video offers that were shown. Under an experiment, the count selects the next one.
PlayerCommand CreateIncrementRVPresentationCommand();
/// Records that the ad-free bundle was offered before a turn.
PlayerCommand CreateAdFreeBundleViewedCommand();
/// Records the answer to DisplayW2EPrompt, and grants the gift if the player accepted.
PlayerCommand CreateClaimW2EPromptReward(bool didAccept);
void AddAdOfferCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;
struct InterstitialResult;

// --- For players who are low on coins. Each returns whether the player accepted.
platform::Task<bool> DisplayLowCoinsVideo();
/// Offers the next package in the rotation of `featureEtid`.
platform::Task<bool> DisplayLowCoins(int featureEtid);

// --- Rewards for a video. Each returns whether the player accepted.
platform::Task<bool> DisplayRVOffer(int variant);
/// Offers a small gift for a video, as often as its `ad_tuning` allows.
platform::Task<bool> DisplayW2EPrompt();

// --- Instead of ads
/// Offers a video, a purchase or a subscription instead of `ad`, and shows the ad if the player chooses it. Returns
/// whether the player took the video or the subscription.
platform::Task<bool> DisplayVipOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayVipRvOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayTiredOfAds();
platform::Task<bool> DisplayAdFreeBundle();
/// Whether to offer the ad-free bundle: not to payers, subscribers, or players who get high-CPM ads.
bool IsAdFreeBundleForSale();
/// Returns the variant of the ad-free bundle that this player is offered.
int GetAdFreeBundle();
/// Whether to offer more ad-free time, because the player's has ended.
bool CanDisplayAdFreeTimeUp();
platform::Task<bool> DisplayAdFreeTimeUp();

// --- When today's free turns are used up
/// Offers a video for more turns if none are left. Returns false if the player closes the offer.
platform::Task<bool> AwaitFreeTurns();

void RegisterAdOffers(Features& features);

} // namespace client
