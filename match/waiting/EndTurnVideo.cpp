#include "match/waiting/EndTurnVideo.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "economy/crowns_chest/CrownFlyUp.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerLifecycle.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

namespace {

constexpr const char *turnCountFlag = "EOT_RV_TurnCount", *dailyCountFlag = "EOT_RV_DailyCount",
                     *source = "crowns_turn";

int OfferedCoins() {
    return BoostedVideoCoins(game::Tuning(*GameState::Player).match_waiting_rv_coins(),
                             game::GetRVBoostLevel(*GameState::Player));
}

VideoLimits CurrentLimits() {
    const game::LivePlayer& player = *GameState::Player;
    const auto& tuning = game::Tuning(player);
    return {.HasPaid = game::GetTotalLifetimeSpendCents(player) >= 1,
            .DaysSinceInstall = game::DaysSinceInstall(player),
            .TenureDays = tuning.match_waiting_rv_tenure_point(),
            .WatchedThisTurn = game::GetFlag(player, turnCountFlag, -1),
            .WatchedToday = game::GetFlag(player, dailyCountFlag, -1),
            .MaxPerTurn = tuning.match_waiting_rv_turn_limit(),
            .MaxPerDay = tuning.match_waiting_rv_daily_limit(),
            .FrequencyVariant = GetExperimentVariant(ExperimentNames::CrownsRewardFrequency02)};
}

} // namespace

int BoostedVideoCoins(int coins, int boostLevel) {
    constexpr double factors[] = {1, 2, 2.5, 3};
    return coins < 1 ? coins : int(std::nearbyint(coins * factors[boostLevel]));
}

bool VideoLimits::CanBeLimited() const { return HasPaid || DaysSinceInstall <= TenureDays || FrequencyVariant > 0; }
int VideoLimits::MaxToday() const { return FrequencyVariant == 1 ? 4 : FrequencyVariant == 2 ? 2 : MaxPerDay; }

void EndTurnVideo::Describe(platform::Description& d) {
    d.Bind<&EndTurnVideo::activeButton, &EndTurnVideo::limitedButton, &EndTurnVideo::CoinsRewardAmount,
           &EndTurnVideo::OnW2EClicked, &EndTurnVideo::OnW2ELimitClicked>();
    d.Optional<&EndTurnVideo::crownReward>();
}

void EndTurnVideo::ApplyEOTRVLimits() {
    const VideoLimits limits = CurrentLimits();
    const int coins = OfferedCoins();
    const bool isLimited = limits.IsDayLimited();
    node->SetActive((coins > 0 || crownReward) && !limits.IsTurnLimited());
    activeButton->node->SetActive(!isLimited);
    limitedButton->SetActive(isLimited);
    CoinsRewardAmount->SetText(AmountText(coins));
}

void EndTurnVideo::OnW2EClicked() {
    activeButton->SetDisabled();
    WrapErrors(BeginW2E());
}

void EndTurnVideo::OnW2ELimitClicked() {
    WrapErrors(
        AlertDialog::Display(Loc::alize("eot_rv_limit_header"),
                             Loc::alize("eot_rv_limit_body", {{"count", std::to_string(CurrentLimits().MaxToday())}})));
}

platform::DetachedTask<void> EndTurnVideo::BeginW2E() {
    const ReentrancyGuard guard(isShowing);
    if (!guard) co_return;
    const int coins = OfferedCoins();
    const game::Player& player = GameState::Player->record;
    const bool hasCrown = crownReward;
    std::vector<game::PlayerCommand> reward{
        game::CreateSetFlagCommand(turnCountFlag, std::max(0, game::GetFlag(player, turnCountFlag, 0)) + 1),
        game::CreateSetFlagCommand(dailyCountFlag, std::max(0, game::GetFlag(player, dailyCountFlag, 0)) + 1)};
    if (coins > 0) reward.push_back(game::CreateGrantResourceCommand(game::KnownETs::Coins, coins, source));
    if (hasCrown) reward.push_back(game::CreateClaimW2ECrownRewardCommand());
    const auto watched =
        co_await game::FeatureHooks::WatchRewardedVideo({.Reason = source,
                                                         .Placement = source,
                                                         .RewardedCurrency = coins > 0 ? "coins" : "crowns",
                                                         .RewardedAmount = std::max(1, coins),
                                                         .Reward = std::move(reward)});
    if (watched && hasCrown) WrapErrors(CrownFlyUp::Play(std::chrono::milliseconds(400), true));
    if (watched && coins > 0) co_await FlyUpText::Play(game::KnownETs::Coins, coins);
    if (node) ApplyEOTRVLimits();
}

platform::Task<bool> EndTurnVideo::AwaitCompleteIfShowing() {
    const bool wasShowing = isShowing;
    while (isShowing) co_await platform::Wait(std::chrono::milliseconds(100));
    co_return wasShowing;
}

} // namespace client
