#include "progression/reward_pass/RewardPassDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/PurchaseCommand.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/ObservedRun.h"
#include "ui/places/Pace.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

void ShowTimeLeft(TimeLeftLabel& label) {
    label.node->SetActive(Pass().IsActive());
    if (Pass().IsActive())
        label.Show({.End = Pass().GetEventInstance()->EndsOn,
                    .TextKey = "duel_journey_time_left",
                    .Format = &TimeLeftLabel::TwoParts});
}

bool IsForSale() { return Pass().IsActive() && !Pass().GetState().purchased_premium() && FindPassProduct() != 0; }

/// Returns the rewards of the purchase, except the pass itself.
std::vector<game::Grant> WithoutPassGrant(std::vector<game::Grant> sold) {
    std::erase_if(sold, [](const game::Grant& grant) { return grant.grant_type() == game::RewardPassGrant; });
    return game::GetFlattenedAndOtherGrants(sold);
}

} // namespace

int FindPassProduct() {
    for (const auto& iap : game::PassContent(*GameState::Player).iaps())
        if (game::CheckRequirements(iap.requirements(), *GameState::Player, GameTime::Now())) return iap.iap_etid();
    return 0;
}

void RewardPassPurchaseDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = RewardPassPurchaseDialog;
    d.Bind<&Dialog::priceText, &Dialog::timeLeft, &Dialog::nextSeasonText, &Dialog::rewardListContainer,
           &Dialog::rewardItemTemplate, &Dialog::OnPurchaseClicked>();
}

void RewardPassPurchaseDialog::Show() {
    CloseWhenOver(*this, [this] { return isBusy || IsForSale(); });
    priceText->Show(FindPassProduct());
    ShowTimeLeft(*timeLeft);
    SafeSetActive(nextSeasonText, game::IsNextSeasonIncluded(*GameState::Player, GameTime::Now()));
    const auto sold = game::DescribeSale(*GameState::Player, FindPassProduct(), GameTime::Now());
    const auto rewards = WithoutPassGrant({sold.grants().begin(), sold.grants().end()});
    SafeSetActive(rewardListContainer, !rewards.empty());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItemTemplate, rewards);
}

platform::DetachedTask<void> RewardPassPurchaseDialog::Buy() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !IsForSale()) co_return;
    PurchaseResult bought = co_await PurchaseProduct(FindPassProduct(), "reward_pass");
    if (bought && node) CloseWith(std::move(bought));
}

namespace {

/// Shows the offer in a given layout, then celebrates the purchase. Returns whether the player bought the pass.
platform::DetachedTask<bool> ShowPassOffer(const char* layout) {
    const auto bought = co_await ShowForAnswer<PurchaseResult>(layout);
    if (Pass().GetState().purchased_premium()) {
        constexpr const char* counter = "reward_pass_purchased";
        co_await Enqueue(
            game::CreateSetCounterCommand(counter, game::GetCounterValue(GameState::Player->record, counter) + 1));
        co_await RewardPassCelebrationSplash::Display();
    } else if (bought) { // the season ended during the payment, so the pass is for the next one
        co_await AlertDialog::Display(Loc::alize("reward_pass_celebration"), Loc::alize("reward_pass_for_next_season"));
    } else {
        co_return false;
    }
    auto grants = WithoutPassGrant(bought.Grants);
    if (!grants.empty()) co_await IAPCelebrationDialog::Display(std::move(grants), false);
    co_return true;
}

/// Whether to remind the player of the premium pass now: after every fourth free reward.
bool IsReminderDue() {
    const int claimedTiers =
        std::min(Pass().GetState().claimed_normal_tier_index() + 1, game::PassContent(*GameState::Player).tiers_size());
    int rewards = 0;
    for (int tier = 0; tier < claimedTiers; ++tier)
        rewards += game::NormalGrant(*GameState::Player, tier, GameTime::Now()).has_value();
    return rewards % 4 == 0;
}

} // namespace

platform::DetachedTask<void> OfferRewardPass() {
    if (!IsForSale()) co_return;
    const bool isBought = co_await ShowPassOffer("UI/RewardPass/RewardPassPurchaseDialog");
    const auto* season = Pass().GetEventInstance();
    const auto timeLeftInSeason = season ? season->EndsOn - GameTime::Now() : platform::TimeSpan();
    Stats::Count(
        StatsAction::pass_view_premium_ui,
        {{StatsProp::purchase_complete, isBought},
         {StatsProp::actual_level, Pass().GetCurrentTierIndex()},
         {StatsProp::days_to_finish_pass, int(std::chrono::ceil<std::chrono::days>(timeLeftInSeason).count())}});
}

platform::DetachedTask<void> RemindOfRewardPass() {
    if (!IsForSale() || GetExperimentVariant(ExperimentNames::RewardPassReminder) != 1 || !IsReminderDue() ||
        !MayOpenPrompt(PromptKind::Offer))
        co_return;
    const bool isBought = co_await ShowPassOffer("UI/RewardPass/RewardPassUpSellDialog");
    RecordPrompt(PromptKind::Offer, isBought);
    Stats::Count(StatsAction::pass_remider_view, {{StatsProp::accepted, isBought}});
}

// --- Help

void RewardPassHelpDialog::Describe(platform::Description& d) {
    HowToPlayDialog::Describe(d);
    d.Bind<&RewardPassHelpDialog::eventTimeLabel>();
}

void RewardPassHelpDialog::Show() { ShowTimeLeft(*eventTimeLabel); }

// --- Celebration of the purchase

platform::Task<bool> RewardPassCelebrationSplash::Display() {
    return ShowForAnswer<bool>("UI/RewardPass/RewardPassCelebrationSplash");
}

void RewardPassCelebrationSplash::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Splash = RewardPassCelebrationSplash;
    d.Bind<&Splash::Container, &Splash::rewards, &Splash::OnTapped>();
    d.Optional<&Splash::HoldDelayMS>();
}

void RewardPassCelebrationSplash::ShowRewards() {
    std::vector<game::Grant> allRewards;
    for (int tier = 0; tier < game::PassContent(*GameState::Player).tiers_size(); ++tier)
        if (auto grant = game::PremiumGrant(*GameState::Player, tier, GameTime::Now()))
            allRewards.push_back(std::move(*grant));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewards, game::GetFlattenedAndOtherGrants(allRewards));
}

platform::Task<void> RewardPassCelebrationSplash::Play() {
    ShowRewards();
    constexpr platform::Seconds fadeDuration(.25);
    Container->opacity = 0;
    FadeTo(*Container, 1, {fadeDuration});
    PlayClip("LevelComplete");
    platform::CallAfter(std::chrono::milliseconds(HoldDelayMS), [tapped = tapped]() mutable { tapped.Resolve(); });
    co_await tapped;
    co_await FadeTo(*Container, 0, {fadeDuration});
    CloseWith(true);
}

// --- The season is over

platform::Task<bool> RewardPassEventOverDialog::Display() {
    return ShowForAnswer<bool>("UI/RewardPass/RewardPassEventOverDialog");
}

void RewardPassEventOverDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = RewardPassEventOverDialog;
    d.Bind<&Dialog::stateSwitch, &Dialog::nothingText, &Dialog::eventTimeLabel, &Dialog::rewardItemTemplate,
           &Dialog::OnClaimClicked>();
}

void RewardPassEventOverDialog::Show() {
    const auto unclaimedRewards = game::GetFlattenedAndOtherGrants(Pass().UnclaimedRewards());
    stateSwitch->SetState(unclaimedRewards.empty() ? "continue" : "claim");
    const char* textKey = game::IsPassUnused(Pass().GetState())                   ? "reward_pass_over_kept"
                          : game::HasPassForNextSeason(GameState::Player->record) ? "reward_pass_over_next"
                                                                                  : "reward_pass_over_nothing";
    SafeSetText(nothingText, game::General, textKey);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItemTemplate, unclaimedRewards);
    const auto* next = Pass().GetNextEventInstance();
    SafeSetActive(eventTimeLabel, next);
    if (next)
        eventTimeLabel->Show({.End = next->StartsOn,
                              .TextKey = "rewardpasseventoverdialog_nextevent",
                              .Format = &TimeLeftLabel::TwoParts});
    Stats::Count(StatsAction::pass_end_popup, {{StatsProp::unclaimed_rewards, !unclaimedRewards.empty()}});
}

platform::DetachedTask<void> RewardPassEventOverDialog::Claim() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    auto grants = co_await Pass().ClaimAll();
    if (!grants.empty()) co_await IAPCelebrationDialog::Display(std::move(grants), false);
    if (node) CloseWith(true);
}

} // namespace client
