#include "economy/progressive/ProgressiveIAPDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/offers/OfferDialog.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/Grants.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ease;
using platform::Seconds;

namespace {

struct Params : AnswerDialogParams<bool> {
    bool IsAutomatic = false;
};

} // namespace

void ProgressiveStep::Describe(platform::Description& d) {
    using Step = ProgressiveStep;
    d.Bind<&Step::button, &Step::lock, &Step::buttonText, &Step::price, &Step::items, &Step::checkmark, &Step::box,
           &Step::boxIcon, &Step::boxContents, &Step::boxItems, &Step::OnShowBoxRewardsClicked>();
    d.Optional<&Step::rvIcon, &Step::lockedPrice, &Step::lockedFree, &Step::firstTimeSection, &Step::firstTimeAmount>();
}

void ProgressiveStep::Render(const game::ProgressiveIapItem& step, bool isNext) {
    productEtid = step.iap_etid() ? game::FindBestDeal(*GameState::Player, step.iap_etid(), GameTime::Now()) : 0;
    const auto* product = productEtid ? ET::Find<game::IAPComponent>(productEtid) : nullptr;
    button->SetActive(isNext);
    lock->SetActive(!isNext);
    SafeSetActive(rvIcon, step.is_rv());
    SafeSetActive(buttonText, !product);
    SafeSetActive(price, product);
    SafeSetText(buttonText, game::General, "free");
    SafeSetActive(lockedPrice, product);
    SafeSetActive(lockedFree, !product);
    if (product) price->Show(productEtid);
    if (product && lockedPrice) lockedPrice->Show(productEtid);
    auto contents = game::GetRequirementPassingGrants(*GameState::Player, product ? product->grants() : step.rewards(),
                                                      GameTime::Now());
    const auto bonus = std::ranges::find_if(contents, &IsFirstTimeBonus);
    SafeSetActive(firstTimeSection, bonus != contents.end());
    // Shows the first-purchase bonus separately. The player gets it only once, and may prefer to use it for a larger
    // pack.
    if (bonus != contents.end()) {
        SafeSetText(firstTimeAmount, game::Shop, "shop_first_time", {{"amount", FormatNumber(bonus->grant_amount())}});
        contents.erase(bonus);
    }
    const auto rewards = game::GetFlattenedAndOtherGrants(contents);
    const bool isBox = step.has_display_asset(); // the step shows a box, and a tap on the box shows its contents
    box->SetActive(isBox);
    if (isBox) SetImage(boxIcon, step.display_asset());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, isBox ? std::vector<game::Grant>() : rewards);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(boxItems, rewards);
    boxFadeOut.Stop();
    boxContents->node->SetActive(false);
    checkmark->SetActive(false);
    for (platform::Node* part : {node.Get(), button.Get(), lock.Get()}) part->SetScale(1);
}

void ProgressiveStep::OnShowBoxRewardsClicked() {
    if (boxContents->node->IsActive()) return;
    boxContents->node->SetActive(true);
    boxContents->opacity = 1;
    boxContents->node->SetScale(0);
    ScaleTo(*boxContents->node, 1, {Seconds(.5), Ease::OutBounce});
    boxFadeOut = FadeTo(*boxContents, 0, {.length = Seconds(.5), .delay = Seconds(3.5)});
    boxFadeOut.OnComplete([this] { boxContents->node->SetActive(false); });
}

platform::Task<void> ProgressiveStep::PlayTaken() {
    SafeSetActive(items, false); // the rewards are animated separately
    co_await ScaleTo(*button, 0, {Seconds(.25), Ease::InCubic});
    checkmark->SetActive(true);
    checkmark->SetScale(0);
    co_await ScaleTo(*checkmark, 1, {Seconds(.25), Ease::OutCubic});
    co_await ScaleTo(*node, 0, {.length = Seconds(.5), .ease = Ease::OutCirc, .delay = Seconds(.5)});
}

void ProgressiveStep::PlayUnlocked() { ScaleTo(*lock, 0, {Seconds(.25), Ease::InCubic}); }

void ProgressiveIAPDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ProgressiveIAPDialog::claimedRewardItems, &ProgressiveIAPDialog::steps, &ProgressiveIAPDialog::timer,
           &ProgressiveIAPDialog::OnStepClicked>();
}

platform::Task<bool> ProgressiveIAPDialog::Display(bool isAutomatic) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/ProgressiveIAPDialog";
    parameters->IsAutomatic = isAutomatic;
    return ShowForAnswer(std::move(parameters));
}

void ProgressiveIAPDialog::Show() {
    const char* trigger = ParametersAs<Params>().IsAutomatic ? "automatic" : "hud_pill";
    Stats::Count(StatsAction::endless_treasure_view_ui, {{StatsProp::trigger, trigger}});
    if (const auto state = game::GetProgressiveState(*GameState::Player, GameTime::Now()))
        timer->Show({.End = game::ToTime(state->ends_at()),
                     .TextKey = "duel_journey_time_left",
                     .Format = &TimeLeftLabel::TwoParts,
                     .OnEnd = [this] { Close(); }});
    // A purchase that completes late may use up the first-purchase bonus shown here, or complete the first step.
    const auto update = [this](const auto&) {
        if (!isBusy) Render();
    };
    OnLatePurchase(*this, update);
    GameState::Player->events.On<game::ClaimedNextProgressiveIapRewardsModelEvent>(*this, update);
    Render();
}

void ProgressiveIAPDialog::Render() {
    const auto next = game::GetNextProgressiveItems(*GameState::Player, GameTime::Now());
    for (std::size_t i = 0; i < steps.size(); ++i) {
        steps[i]->node->SetActive(i < next.size());
        if (i < next.size()) steps[i]->Render(*next[i], i == 0);
    }
}

platform::Task<void> ProgressiveIAPDialog::ClaimStep() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !ServiceLocator::ProgressiveIap) co_return;
    const StepResult taken = co_await ServiceLocator::ProgressiveIap->TakeNextStep(steps[0]->Product());
    if (taken) {
        co_await PlayClaim(taken.Grants);
        co_await CelebrateCosmetics(taken.Grants, "iap", true);
    }
    if (ProgressiveIapManager::IsOpen())
        Render();
    else
        CloseWith(bool(taken));
}

/// Animates the rewards of the first step, then moves the other steps up.
platform::Task<void> ProgressiveIAPDialog::PlayClaim(std::vector<game::Grant> given) {
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(claimedRewardItems, given);
    for (std::size_t i = 0; i < claimedRewardItems.size(); ++i) {
        platform::Node& reward = *claimedRewardItems[i]->node;
        const Seconds delay(.2 * double(i));
        reward.SetAnchoredPosition({reward.AnchoredPosition().x, 0});
        reward.SetScale(0);
        ScaleTo(reward, 1, {Seconds(.5), Ease::OutBounce, delay});
        MoveYTo(reward, 200, {Seconds(.75), Ease::InCubic, delay + Seconds(.65)});
        if (auto* group = reward.Get<platform::OpacityGroup>()) {
            group->opacity = 1;
            FadeTo(*group, 0, {Seconds(.75), Ease::InCubic, delay + Seconds(.65)});
        }
    }
    if (steps[1]->node->IsActive()) steps[1]->PlayUnlocked();
    co_await steps[0]->PlayTaken();
    platform::Tween last;
    for (std::size_t i = 1; i < steps.size(); ++i) {
        platform::Node& step = *steps[i]->node;
        last = MoveYTo(step, steps[i - 1]->node->AnchoredPosition().y, {Seconds(.5), Ease::OutCubic});
    }
    co_await last;
    // Moves the steps back to where they were before the animation. Render then shows the next steps there.
    steps[0]->node->Parent()->RequestLayout();
    SafeSetActive(claimedRewardItems, false);
}

void ProgressiveIAPDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // stays open while a purchase is running
}

} // namespace client
