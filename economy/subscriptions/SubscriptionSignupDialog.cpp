#include "economy/subscriptions/SubscriptionSignupDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "state/ET.h"
#include "state/SubscriberRewards.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    std::vector<int> Products;
};

std::string DurationText(int productEtid) {
    const auto* product = ET::Find<game::IAPComponent>(productEtid);
    const int days = product ? product->subscription_duration_days() : 0;
    const char* key = days >= 365 ? "sub_year" : days == 30 ? "sub_month" : days == 7 ? "sub_week" : nullptr;
    return key ? Loc::alize(game::IAPLocalizationSheet, key) : "";
}

} // namespace

void SubscriptionOption::Describe(platform::Description& d) {
    using Option = SubscriptionOption;
    d.Bind<&Option::selected, &Option::duration, &Option::price, &Option::OnClicked>();
}

void SubscriptionOption::Render(int etid) {
    productEtid = etid;
    duration->SetText(DurationText(etid));
    price->Show(etid);
}

void SubscriptionOption::OnClicked() {
    if (auto* dialog = node->GetUpwards<SubscriptionSignupDialog>()) dialog->Select(productEtid);
}

void SubscriptionSignupDialog::Describe(platform::Description& d) {
    using Dialog = SubscriptionSignupDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::options, &Dialog::BundleItems, &Dialog::DisclaimerText, &Dialog::OnSubscribeClicked>();
}

platform::Task<bool> SubscriptionSignupDialog::Display(std::vector<int> productEtids) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Dialogs/SubscriptionSignupMultiDialog";
    parameters->IsSystemDialog = true;
    parameters->Products = std::move(productEtids);
    return ShowForAnswer(std::move(parameters));
}

void SubscriptionSignupDialog::Show() {
    const auto& products = ParametersAs<Params>().Products;
    for (std::size_t i = 0; i < options.size(); ++i) {
        options[i]->node->SetActive(i < products.size());
        if (i < products.size()) options[i]->Render(products[i]);
    }
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(
        BundleItems, game::GetSubscriptionOfferedGrants(*GameState::Player), {.includeX = true});
    if (!products.empty()) Select(products[products.size() / 2]);
}

void SubscriptionSignupDialog::Select(int productEtid) {
    if (isBusy) return; // what is being bought does not change
    selectedEtid = productEtid;
    const auto& products = ParametersAs<Params>().Products;
    for (std::size_t i = 0; i < std::min(options.size(), products.size()); ++i)
        options[i]->SetSelected(products[i] == productEtid);
    const auto& store = ServiceLocator::IapManager;
    DisclaimerText->SetText(
        Loc::alize(game::Shop, "subscribe_terms",
                   {{"price", store ? store->PriceText(productEtid) : ""}, {"period", DurationText(productEtid)}}));
}

platform::Errand<void> SubscriptionSignupDialog::Subscribe() {
    const BusyScope busy(isBusy);
    if (!busy || !selectedEtid) co_return;
    const bool isBought = co_await PurchaseSubscription(selectedEtid, "subscription_signup");
    if (isBought && node) CloseWith(true);
}

void SubscriptionSignupDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close();
}

} // namespace client
