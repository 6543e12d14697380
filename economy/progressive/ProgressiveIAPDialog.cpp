#include "economy/progressive/ProgressiveIAPDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "state/ET.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    bool IsAutomatic = false;
};

} // namespace

void ProgressiveStep::Describe(platform::Description& d) {
    using Step = ProgressiveStep;
    d.Bind<&Step::button, &Step::lock, &Step::buttonText, &Step::price, &Step::items>();
    d.Optional<&Step::rvIcon>();
}

void ProgressiveStep::Render(const game::ProgressiveIapItem& step, bool isNext) {
    const auto* product = step.iap_etid() ? ET::Find<game::IAPComponent>(step.iap_etid()) : nullptr;
    button->SetActive(isNext);
    lock->SetActive(!isNext);
    SafeSetActive(rvIcon, step.is_rv());
    SafeSetActive(buttonText, !product);
    SafeSetActive(price, product);
    SafeSetText(buttonText, game::General, "free");
    if (product) price->Show(step.iap_etid());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, product ? product->grants() : step.rewards(),
                                                            {.includeX = true});
}

void ProgressiveIAPDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ProgressiveIAPDialog::steps, &ProgressiveIAPDialog::timer, &ProgressiveIAPDialog::OnStepClicked>();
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
                     .OnOver = [this] { Close(); }});
    Render();
}

void ProgressiveIAPDialog::Render() {
    const auto next = game::GetNextProgressiveItems(*GameState::Player, GameTime::Now());
    for (std::size_t i = 0; i < steps.size(); ++i) {
        steps[i]->node->SetActive(i < next.size());
        if (i < next.size()) steps[i]->Render(*next[i], i == 0);
    }
}

platform::Task<void> ProgressiveIAPDialog::Take() {
    const bool isTaken = ServiceLocator::ProgressiveIap && co_await ServiceLocator::ProgressiveIap->TakeNextStep();
    if (!node) co_return;
    if (!ProgressiveIapManager::IsOpen())
        CloseWith(isTaken);
    else if (isTaken)
        Render();
}

void ProgressiveIAPDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // a step that is being bought stays in sight
}

} // namespace client
