#include "progression/reward_pass/RewardPassDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/Grants.h"
#include "state/Requirements.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

RewardPassManager& Pass() { return *ServiceLocator::RewardPass; }

/// The one for this player; 0 when there is none.
int FindProduct() {
    for (const auto& iap : game::PassContent(*GameState::Player).iaps())
        if (game::CheckRequirements(iap.requirements(), *GameState::Player, GameTime::Now())) return iap.iap_etid();
    return 0;
}

/// What the pass would pay for the tiers that are reached already.
std::vector<game::Grant> RewardsSoFar() {
    std::vector<game::Grant> rewards;
    const auto now = GameTime::Now();
    for (int tier = 0; game::IsTierComplete(*GameState::Player, tier, now); ++tier)
        if (auto grant = game::PremiumGrant(*GameState::Player, tier, now)) rewards.push_back(std::move(*grant));
    return game::GetFlattenedAndOtherGrants(rewards);
}

} // namespace

void RewardPassPurchaseDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = RewardPassPurchaseDialog;
    d.Bind<&Dialog::priceText, &Dialog::rewardListContainer, &Dialog::rewardItemTemplate, &Dialog::OnPurchaseClicked>();
}

void RewardPassPurchaseDialog::Show() {
    priceText->Show(FindProduct());
    const auto rewards = RewardsSoFar();
    SafeSetActive(rewardListContainer, !rewards.empty());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItemTemplate, rewards);
}

platform::Errand<void> RewardPassPurchaseDialog::Buy() {
    const BusyScope busy(isBusy);
    if (!busy) co_return;
    const bool isBought = bool(co_await PurchaseProduct(FindProduct(), "reward_pass"));
    if (isBought && node) CloseWith(true);
}

platform::Errand<void> OfferRewardPass() {
    if (Pass().GetState().purchased_premium() || FindProduct() == 0) co_return;
    co_await ShowForAnswer<bool>("UI/RewardPass/RewardPassPurchaseDialog");
    const bool isBought = Pass().GetState().purchased_premium();
    const auto* season = Pass().GetEventInstance();
    const auto left = season ? season->EndsOn - GameTime::Now() : platform::TimeSpan();
    Stats::Count(StatsAction::pass_view_premium_ui,
                 {{StatsProp::purchase_complete, isBought},
                  {StatsProp::actual_level, Pass().GetCurrentTierIndex()},
                  {StatsProp::days_to_finish_pass, int(std::chrono::ceil<std::chrono::days>(left).count())}});
    if (!isBought) co_return;
    auto given = co_await Pass().ClaimTierRewards(Pass().GetState().claimed_normal_tier_index(), true);
    if (!given.empty()) co_await IAPCelebrationDialog::Display(std::move(given), false);
}

} // namespace client
