#include "economy/offers/BuildYourBundleDialog.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"

namespace client {

namespace {

constexpr int CoinsPerStep = 50, MinutesPerDay = 24 * 60;

/// Returns the id of the product that contains exactly these coins and days without ads; 0 if there is none.
int FindProduct(int coins, int days) {
    const game::EntityTemplate* found = nullptr;
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::IAP, false)) {
        if (!GameState::Player->Templates()
                 .GetEntityTemplateName(record->entity_template_id())
                 .starts_with("e_iap_build_your_bundle"))
            continue;
        int productCoins = 0, productMinutes = 0;
        for (const auto& grant : record->components().iap().grants()) {
            if (grant.grant_subject_id() == game::KnownETs::Coins) productCoins += grant.grant_amount();
            if (grant.grant_type() == game::ExtendAdFreeGrant) productMinutes += grant.grant_amount();
        }
        if (productCoins == coins && productMinutes == days * MinutesPerDay) found = record;
    }
    return found ? found->entity_template_id() : 0;
}

} // namespace

void BuildYourBundleDialog::Describe(platform::Description& d) {
    using Dialog = BuildYourBundleDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::adSlider, &Dialog::coinsSlider, &Dialog::adSliderAmount, &Dialog::coinsSliderAmount, &Dialog::buy,
           &Dialog::unavailable, &Dialog::price, &Dialog::OnAdsPlusMinusClicked, &Dialog::OnCoinsPlusMinusClicked,
           &Dialog::OnOkClicked>();
}

platform::Task<bool> BuildYourBundleDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/WelcomeBundle/BuildYourBundleDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void BuildYourBundleDialog::Show() {
    for (const auto& slider : {adSlider, coinsSlider}) slider->changed.Add(*this, [this](float) { Update(); });
    Update();
    OnLatePurchase(*this, [this](int) {
        if (game::HasPurchasedStarterBundle(GameState::Player->record)) CloseWith(true);
    });
}

void BuildYourBundleDialog::Update() {
    const int coins = int(coinsSlider->Value()) * CoinsPerStep, days = int(adSlider->Value());
    coinsSliderAmount->SetText(AmountText(coins));
    adSliderAmount->SetText(Loc::alize(game::Shop, days == 1 ? "add_free_duration_day" : "add_free_duration_days",
                                       {{"amount", std::to_string(days)}}));
    productEtid = FindProduct(coins, days);
    buy->SetActive(productEtid);
    unavailable->SetActive(!productEtid);
    if (productEtid) price->Show(productEtid);
}

platform::DetachedTask<void> BuildYourBundleDialog::Buy() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !productEtid) co_return;
    const PurchaseResult purchase = co_await PurchaseProduct(productEtid, "build_your_bundle");
    if (!purchase) co_return;
    if (node) CloseWith(true);
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
}

void BuildYourBundleDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close();
}

} // namespace client
