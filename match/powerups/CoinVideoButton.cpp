#include "match/powerups/CoinVideoButton.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/powerups/PowerUpLessons.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/RandomManager.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/places/ForcedPresentations.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using namespace std::chrono_literals;
using game::FeatureHooks;

namespace {

constexpr auto cooldownTimer = "increase_coin_rv_cooldown";
constexpr auto refreshInterval = 500ms;

bool IsHighCpmVideoOffered() {
    return GetExperimentVariant(ExperimentNames::HighCpmGameboardRv) > 0 &&
           GetExperimentVariant(ExperimentNames::HighCpmRvs) > 0 && FeatureHooks::IsHighCpmVideoAvailable();
}

void CountHighCpmOffer(bool accepted) {
    Stats::Count(StatsAction::view_high_cpm_rv, {{StatsProp::type, "DTC"}, {StatsProp::accepted, accepted}});
}

} // namespace

void CoinVideoButton::Describe(platform::Description& d) {
    d.Bind<&CoinVideoButton::rvContainer, &CoinVideoButton::claimLabel, &CoinVideoButton::rvIcon,
           &CoinVideoButton::coinsAmountLabel, &CoinVideoButton::OnW2EClicked>();
}

void CoinVideoButton::SetOwner(PowerUpOwner* newOwner) {
    owner = newOwner;
    hasWatchedHighCPMRVThisTurn = wasOfferedHighCPMRVThisTurn = false;
    UpdateW2E();
}

CoinVideoButton::Offer CoinVideoButton::CurrentOffer() const {
    const auto& tuning = game::Tuning(*GameState::Player);
    Offer offer{tuning.powerup_bar_coin_rv_reward(), "powerup_coin_rv", IsHighCpmVideoOffered()};
    if (offer.IsHighCpm)
        offer = {tuning.powerup_bar_coin_rv_reward_highcpm(), "powerup_coin_rv_highcpm", true};
    else if (increaseCoinRv)
        offer = {tuning.powerup_bar_coin_rv_reward_sale(), "powerup_coin_rv_sale", false};
    constexpr int boostedAmounts[] = {5, 10, 20, 25};
    const int level = game::GetRVBoostLevel(*GameState::Player);
    if (level > 0 || GetExperimentVariant(ExperimentNames::RvCpmRewardBoost01) > 0)
        offer.Amount = boostedAmounts[level];
    if (level > 0) offer.Source = "powerup_coin_rv_boost";
    return offer;
}

void CoinVideoButton::UpdateW2E() {
    updatedAt = platform::MainLoop::Get().RealTime();
    if (!owner || !GameState::Player) return rvContainer->SetActive(false);
    const auto offer = CurrentOffer();
    wasOfferedHighCPMRVThisTurn |= offer.IsHighCpm;
    const bool isFree = AreFreeCoinsDue(*owner), isTaught = IsCoinVideoTaught(*owner);
    const auto match = owner->CurrentMatch();
    const bool isNewcomerMatch =
        match && match->FTUEMatchCount > 0 && GetExperimentVariant(ExperimentNames::CuratedFtueAdditions01) < 2;
    const bool isHidden =
        !isTaught && (isNewcomerMatch || GetExperimentVariant(ExperimentNames::ForcedPowerupFtue01) > 0);
    rvContainer->SetActive(isFree || (!isHidden && offer.Amount > 0 && game::CanWatchCoinVideo(*GameState::Player) &&
                                      FeatureHooks::IsRewardedVideoAvailable()));
    claimLabel->SetActive(isFree);
    rvIcon->SetActive(!isFree);
    const int amount = isFree ? game::Tuning(*GameState::Player).powerup_bar_coin_rv_reward() : offer.Amount;
    coinsAmountLabel->SetText(FormatNumber(amount));
}

void CoinVideoButton::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - updatedAt > refreshInterval) UpdateW2E();
}

void CoinVideoButton::OnW2EClicked() {
    if (owner) WrapErrors(AreFreeCoinsDue(*owner) ? ClaimFreeCoins() : Watch());
}

platform::DetachedTask<void> CoinVideoButton::ClaimFreeCoins() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const int amount = game::Tuning(*GameState::Player).powerup_bar_coin_rv_reward();
    co_await EnqueueTogether({game::CreateSetFlagCommand("forced_powerup_ftue_5_coins", 1),
                              game::CreateGrantResourceCommand(game::KnownETs::Coins, amount, "forced_powerup_ftue")});
    PlayClip("CashRegister");
    co_await FlyUpText::Play(game::KnownETs::Coins, amount, 250ms);
    if (node) UpdateW2E();
}

platform::DetachedTask<void> CoinVideoButton::Watch() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !FeatureHooks::IsRewardedVideoAvailable()) co_return;
    const auto offer = CurrentOffer();
    const auto source = owner->VideoSource() + offer.Source;
    const bool isIncreased = increaseCoinRv && !offer.IsHighCpm;

    auto reward = game::CreateCoinVideoReward(*GameState::Player, offer.Amount, source);
    if (offer.IsHighCpm) {
        reward.push_back(game::CreateRecordForcedInterstitialViewedCommand(*GameState::Player, "gameboard_highcpm_rv",
                                                                           game::KnownETs::FeaturePrizeWheel));
    } else if (isIncreased) {
        const bool hasPaid = game::GetTotalLifetimeSpendCents(*GameState::Player) >= 1;
        reward.push_back(game::CreateSetTimerCommand(cooldownTimer, GameTime::Now() + (hasPaid ? 48h : 24h)));
    }
    const auto hold = owner->PauseClock();
    const auto watched = co_await FeatureHooks::WatchRewardedVideo({.Reason = source,
                                                                    .Placement = source,
                                                                    .RewardedCurrency = "coins",
                                                                    .RewardedAmount = offer.Amount,
                                                                    .Reward = std::move(reward)});
    if (watched && offer.IsHighCpm) CountHighCpmOffer(true);
    if (watched) {
        PlayClip("CashRegister");
        co_await FlyUpText::Play(game::KnownETs::Coins, offer.Amount, 250ms);
    }
    if (!node) co_return;
    if (watched && offer.IsHighCpm) hasWatchedHighCPMRVThisTurn = true;
    if (watched && isIncreased) increaseCoinRv = false;
    UpdateW2E();
}

void CoinVideoButton::TryShowMoreCoinsRv() {
    auto& player = *GameState::Player;
    if (increaseCoinRv || GetExperimentVariant(ExperimentNames::QuickHit7) == 0) return;
    if (const auto cooldownEnd = game::TryGetTimerDateTime(player, cooldownTimer);
        cooldownEnd && GameTime::Now() < *cooldownEnd)
        return;
    increaseCoinRv = player.Get<game::RandomManager>().RollInclusive(1, 100) > 50;
    UpdateW2E();
}

void CoinVideoButton::OnTurnSubmitted() {
    if (wasOfferedHighCPMRVThisTurn && !hasWatchedHighCPMRVThisTurn) CountHighCpmOffer(false);
    ClearIncreasedCoinRv();
}

void CoinVideoButton::ClearIncreasedCoinRv() { increaseCoinRv = false; }

} // namespace client
