#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace game {

/// One of the offers of a video was shown: under an experiment, the next time comes another.
PlayerCommand CreateIncrementRVPresentationCommand();
/// Time without ads was offered before a turn.
PlayerCommand CreateAdFreeBundleViewedCommand();
/// The answer to the small gift for a video; an accepted one is given.
PlayerCommand CreateClaimW2EPromptReward(bool didAccept);
void AddAdOfferCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;
struct InterstitialResult;

// --- For players who are low on coins. Whether they took it.
platform::Task<bool> DisplayLowCoinsVideo();
/// The next package of that record's list.
platform::Task<bool> DisplayLowCoins(int featureEtid);

// --- More for a video. Whether one was watched.
platform::Task<bool> DisplayRVOffer(int variant);
/// A small gift, once in a while.
platform::Task<bool> DisplayW2EPrompt();

// --- Instead of ads
/// Stands before an ad and lets the player choose something else. Whether he did.
platform::Task<bool> DisplayVipOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayVipRvOffer(std::shared_ptr<const InterstitialResult> ad);
platform::Task<bool> DisplayTiredOfAds();
platform::Task<bool> DisplayAdFreeBundle();
/// Whether he may buy time without ads: who has paid for anything or sees expensive ads is not asked.
bool IsAdFreeBundleForSale();
/// The product of it that this player is offered.
int GetAdFreeBundle();
/// Once his quiet time is over.
bool CanDisplayAdFreeTimeUp();
platform::Task<bool> DisplayAdFreeTimeUp();

// --- When his free turns of today are used up
/// Ends at once for most players. False when he would rather leave than watch a video or wait.
platform::Task<bool> AwaitFreeTurns();

void RegisterAdOffers(Features& features);

} // namespace client
